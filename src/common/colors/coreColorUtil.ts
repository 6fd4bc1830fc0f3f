import { colord } from 'colord';
import { DARK_INTERFACE_COLOR, LIGHT_INTERFACE_COLOR } from './colorConstants.ts';
import { parseColor } from './colorParser.ts';

// The formulas are written out because the library rounds its luminance, contrast and HSL results.

export const WCAG_AA_CONTRAST = 4.5;
const COLORFUL_SATURATION = 0.3;
const COLORFUL_LIGHTNESS = 0.2;

/** Red, green and blue from 0 to 255. Throws for a text that is no colour. */
export function getRgb(color: string) {
  const parsed = parseColor(color);
  if (!parsed) throw new Error(`Unknown color format: ${color}`);
  return parsed.toRgb();
}

function linearise(channel: number) {
  const share = channel / 255;
  return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
}

function getRelativeLuminance(color: string) {
  const { r, g, b } = getRgb(color);
  return 0.2126 * linearise(r) + 0.7152 * linearise(g) + 0.0722 * linearise(b);
}

export function getContrastRatio(a: string, b: string) {
  const luminances = [getRelativeLuminance(a), getRelativeLuminance(b)];
  return (Math.max(...luminances) + 0.05) / (Math.min(...luminances) + 0.05);
}

function getChannelRange(color: string) {
  const { r, g, b } = getRgb(color);
  return { min: Math.min(r, g, b), max: Math.max(r, g, b) };
}

export function getColorLightness(color: string) {
  const { min, max } = getChannelRange(color);
  return (min + max) / 510;
}

export function getColorSaturation(color: string) {
  const { min, max } = getChannelRange(color);
  return max === min ? 0 : (max - min) / (255 - Math.abs(min + max - 255));
}

export const isColorAccessible = (a: string, b: string) => getContrastRatio(a, b) >= WCAG_AA_CONTRAST;

export const getIsColorDarkerThan = (a: string, b: string) => getRelativeLuminance(a) < getRelativeLuminance(b);

export const getIsLightColor = (color: string) =>
  !parseColor(color) || getContrastRatio(color, DARK_INTERFACE_COLOR) > getContrastRatio(color, LIGHT_INTERFACE_COLOR);

export const getColorIsColorful = (color: string) =>
  parseColor(color) !== undefined &&
  getColorSaturation(color) > COLORFUL_SATURATION &&
  getColorLightness(color) > COLORFUL_LIGHTNESS;

export function mixColorsForOverlayEffect(baseColor: string, overlayColor: string, ratio = 0.1) {
  const base = getRgb(baseColor);
  const overlay = getRgb(overlayColor);
  const mix = (channel: keyof typeof base) => base[channel] + (overlay[channel] - base[channel]) * ratio;
  return colord({ r: mix('r'), g: mix('g'), b: mix('b'), a: mix('a') }).toHex();
}
