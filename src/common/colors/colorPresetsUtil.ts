import { ElementType } from '../elements/elementTypes.ts';
import {
  BACKGROUND_COLORS,
  COLORS,
  COLUMN_BACKGROUND_COLORS,
  type ColorPreset,
  type ColorPresetTable,
  SKETCH_BACKGROUND_COLORS,
} from './colorConstants.ts';

const VAR_RE = /^var\(.*\)$/i;

export const isPredefinedVarColorFormat = (value: unknown): boolean => typeof value === 'string' && VAR_RE.test(value);

export const getIsLowContrastPredefinedColorCss = (css: unknown, isDarkTheme: boolean) =>
  !isDarkTheme && css === SKETCH_BACKGROUND_COLORS.WHITE.css;

/** Takes a colour in any form; only a preset's name finds something. */
export const getPreset = (name: unknown, table: ColorPresetTable): ColorPreset | undefined =>
  typeof name === 'string' && Object.hasOwn(table, name) ? table[name] : undefined;

const getPredefinedColor = (name: unknown) => getPreset(name, COLORS);

const getPredefinedBackgroundColor = (name: unknown) =>
  getPreset(name, BACKGROUND_COLORS) ?? getPreset(name, SKETCH_BACKGROUND_COLORS);

export const getPredefinedColorOrBackground = (name: unknown, table: ColorPresetTable = COLORS) =>
  getPreset(name, table) ?? getPredefinedColor(name) ?? getPredefinedBackgroundColor(name);

export function getBackgroundPredefinedColorMapForType(elementType: string | undefined): ColorPresetTable {
  if (elementType === ElementType.COLUMN_TYPE) return COLUMN_BACKGROUND_COLORS;
  if (elementType === ElementType.SKETCH_TYPE) return SKETCH_BACKGROUND_COLORS;
  return COLORS;
}
