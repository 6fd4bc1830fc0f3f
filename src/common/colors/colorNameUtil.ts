// The list has some 3,000 names: load this module on demand, it does not belong in the first bundle.
import { colornames } from 'color-name-list/short';
import { minBy, once } from 'es-toolkit';
import type { ElementColor } from './colorConversionUtil.ts';
import { getRgb } from './coreColorUtil.ts';
import { getColorDefaultHexValue } from './elementColorFormatUtil.ts';

const customColorNameMapping: Readonly<Record<string, string>> = {
  'Double Colonial White': 'Double Colonial',
  'Double Spanish White': 'Double Spanish',
  'International Klein Blue': 'International Klein',
  'Macaroni and Cheese': 'Macaroni & Cheese',
  "Purple Mountain's Majesty": 'Purple Mountain',
  'Quarter Spanish White': 'Quarter Spanish',
  'School bus Yellow': 'School Bus Yellow',
  'Beauty Bush': 'Beauty Blush',
};

const getNameTable = once(() => colornames.map(({ name, hex }) => ({ name, ...getRgb(hex) })));

export function getColorName(color: ElementColor): string | null {
  const hex = getColorDefaultHexValue(color);
  if (!hex) return null;

  const { r, g, b } = getRgb(hex);
  // The channels are weighted by how well the eye tells them apart.
  const nearest = minBy(getNameTable(), (row) => 2 * (row.r - r) ** 2 + 4 * (row.g - g) ** 2 + 3 * (row.b - b) ** 2);
  return nearest ? (customColorNameMapping[nearest.name] ?? nearest.name) : null;
}
