import { COLOR_SPACES, COLORS, type ColorPresetTable } from './colorConstants.ts';
import {
  convertColor,
  type ElementColor,
  getColorValueText,
  isColorText,
  isColorValue,
  isHexColor,
} from './colorConversionUtil.ts';
import { getPredefinedColorOrBackground, getPreset } from './colorPresetsUtil.ts';

export function getColorToPersist(color: ElementColor): string | null {
  if (!color || isColorValue(color)) return null;
  if (typeof color === 'string') return color;
  return color.name && color.name !== COLORS.NONE.name ? color.name : null;
}

export const getColorDefaultHexValue = (color: ElementColor) => convertColor(color, COLOR_SPACES.HEX)?.value;

export function getElementColorHexValue(color: ElementColor, table: ColorPresetTable = COLORS) {
  if (!color) return null;
  if (typeof color === 'string' && isHexColor(color)) return color;
  return getPreset(color, table)?.hex ?? getColorDefaultHexValue(color);
}

export function getColorDisplayValue(color: ElementColor): string | null {
  if (isColorValue(color)) return getColorValueText(color);
  if (typeof color !== 'string') return null;
  if (isHexColor(color)) return color;
  return (isColorText(color) ? convertColor(color)?.value : getPredefinedColorOrBackground(color)?.hex) ?? null;
}
