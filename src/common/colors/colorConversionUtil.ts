import type { Colord } from 'colord';
import { isMap, type MapOf } from 'immutable';
import { COLOR_SPACES, type ColorPreset, type ColorSpace } from './colorConstants.ts';
import { parseColor } from './colorParser.ts';
import { getPredefinedColorOrBackground } from './colorPresetsUtil.ts';

export type ColorValue = {
  space: ColorSpace;
  /** The colour as written in `space`. */
  value: string;
  /** The exact colour: HSL texts are rounded, and a change of notation must not shift it. */
  hex?: string;
};

/** Inside an element of the store a `ColorValue` is a persistent map. */
type ColorValueLike = ColorValue | MapOf<ColorValue>;
export type ElementColor = string | ColorValueLike | ColorPreset | null | undefined;

// A "#" and four digits are left out: a note that says "#2024" is not a colour.
const HEX_COLOR_RE = /^#([\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i;
const COLOR_FUNCTION_RE = /^(rgb|hsl)a?\(/i;

const WRITERS: Record<ColorSpace, (color: Colord) => string> = {
  HEX: (color) => color.toHex(),
  RGB: (color) => color.toRgbString(),
  HSL: (color) => color.toHslString(),
};

export const isHexColor = (text: unknown): boolean => typeof text === 'string' && HEX_COLOR_RE.test(text);
export const isValidHexColor = isHexColor;

/** CSS colour names do not count as colour texts: they are ordinary words. */
export const isColorText = (text: unknown): boolean =>
  isHexColor(text) || (typeof text === 'string' && COLOR_FUNCTION_RE.test(text) && parseColor(text) !== undefined);

const toPlainColorValue = (color: ColorValueLike) => (isMap(color) ? color.toJS() : color) as ColorValue;

export function isColorValue(color: unknown): color is ColorValueLike {
  if (typeof color !== 'object' || color === null) return false;
  const { space, value } = toPlainColorValue(color as ColorValueLike);
  return typeof value === 'string' && Object.hasOwn(COLOR_SPACES, space);
}

export const getColorValueText = (color: ColorValueLike) => toPlainColorValue(color).value;

export const getColorSpace = (color: ElementColor) =>
  isColorValue(color) ? toPlainColorValue(color).space : undefined;

function getExactText(color: ElementColor) {
  // Presets are looked up first: "RED" is also a CSS colour name, for another red.
  if (typeof color === 'string') return getPredefinedColorOrBackground(color)?.hex ?? color;
  if (!isColorValue(color)) return color?.hex;
  const { hex, value } = toPlainColorValue(color);
  return hex ?? value;
}

function getOwnSpace(color: ElementColor): ColorSpace {
  if (typeof color !== 'string') return getColorSpace(color) ?? COLOR_SPACES.HEX;
  if (/^\s*rgb/i.test(color)) return COLOR_SPACES.RGB;
  return /^\s*hsl/i.test(color) ? COLOR_SPACES.HSL : COLOR_SPACES.HEX;
}

/** Without a given space, the colour keeps the one in which it is written. */
export function convertColor(color: ElementColor, space = getOwnSpace(color)): ColorValue | undefined {
  const parsed = parseColor(getExactText(color));
  return parsed && { space, value: WRITERS[space](parsed), hex: parsed.toHex() };
}
