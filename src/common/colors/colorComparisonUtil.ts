import {
  COLORS,
  type ColorPresetTable,
  DARK_INTERFACE_COLOR,
  ICON_VIEW_COLORS,
  LIGHT_INTERFACE_COLOR,
} from './colorConstants.ts';
import type { ElementColor } from './colorConversionUtil.ts';
import { getIsLowContrastPredefinedColorCss, isPredefinedVarColorFormat } from './colorPresetsUtil.ts';
import { getContrastRatio, getIsLightColor } from './coreColorUtil.ts';
import { getElementColorHexValue } from './elementColorFormatUtil.ts';

const DARK_LOW_CONTRAST_LIMIT = 1.6;
const LIGHT_LOW_CONTRAST_LIMIT = 1.2;

/** Whether the colour is hardly visible on the background of the theme. */
export function getIsLowContrastColorWithInterface(color: ElementColor, isDarkTheme: boolean) {
  if (isPredefinedVarColorFormat(color)) return getIsLowContrastPredefinedColorCss(color, isDarkTheme);

  const hex = getElementColorHexValue(color);
  if (!hex) return !isDarkTheme;

  return isDarkTheme
    ? getContrastRatio(DARK_INTERFACE_COLOR, hex) <= DARK_LOW_CONTRAST_LIMIT
    : getContrastRatio(LIGHT_INTERFACE_COLOR, hex) <= LIGHT_LOW_CONTRAST_LIMIT;
}

/** Whether text on this colour must be dark. */
export function getIsLightElementColor(color: ElementColor, resultWhenNone = true, table: ColorPresetTable = COLORS) {
  if (!color) return resultWhenNone;
  const hex = getElementColorHexValue(color, table);
  return !hex || getIsLightColor(hex);
}

export const getIsLightIconViewColor = (color: ElementColor) => getIsLightElementColor(color, true, ICON_VIEW_COLORS);
