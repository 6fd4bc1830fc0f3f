import type { ColorSpace } from '../colors/colorConstants.ts';
import { convertColor, type ElementColor } from '../colors/colorConversionUtil.ts';

/** A swatch stores its colour as a record, where every other element has a text. Empty for what is no colour. */
export function toSwatchColorContent(color: ElementColor, space?: ColorSpace): Record<string, unknown> {
  const colorValue = convertColor(color, space);
  return colorValue ? { color: colorValue } : {};
}
