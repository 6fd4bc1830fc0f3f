import { getIsLightElementColor } from '#common/colors/colorComparisonUtil.ts';
import { BACKGROUND_COLORS, COLORS, type ColorPresetTable, ICON_VIEW_COLORS } from '#common/colors/colorConstants.ts';
import { type ElementColor, getColorValueText, isColorText, isColorValue } from '#common/colors/colorConversionUtil.ts';
import { getPredefinedColorOrBackground } from '#common/colors/colorPresetsUtil.ts';

/** The colour for a style. Null for what is no colour: stored content must not bring other CSS into the page. */
export function getColorCssValue(color: ElementColor, table?: ColorPresetTable): string | null {
  const text = isColorValue(color) ? getColorValueText(color) : color;
  if (typeof text !== 'string') return null;
  return getPredefinedColorOrBackground(text, table)?.css ?? (isColorText(text) ? text : null);
}

/** `isLightByDefault` speaks for a colour that is missing or cannot be read. */
export function getCssPropertyForTextOnColor(
  color: ElementColor,
  isLightByDefault = false,
  table: ColorPresetTable = ICON_VIEW_COLORS,
) {
  if (!color) return isLightByDefault ? 'var(--ui-text-color-opposite-to-canvas)' : 'var(--ui-text-color-match-canvas)';

  const isLight = getColorCssValue(color, table) ? getIsLightElementColor(color, true, table) : isLightByDefault;
  return isLight ? 'var(--ws-element-dark-text-on-color)' : 'var(--ws-element-light-text-on-color)';
}

export const getCssPropertyForLineLabelOnColor = (color: ElementColor) =>
  color === COLORS.GREY.name ? 'var(--ui-text-color-opposite-to-canvas)' : getCssPropertyForTextOnColor(color);

export function getBackgroundColorClasses(
  color: ElementColor,
  isLightByDefault = true,
  table: ColorPresetTable = BACKGROUND_COLORS,
) {
  if (!color) return undefined;
  const isLight = getIsLightElementColor(color, isLightByDefault, table);
  return { 'colored-background': true, 'colored-background-light': isLight, 'colored-background-dark': !isLight };
}
