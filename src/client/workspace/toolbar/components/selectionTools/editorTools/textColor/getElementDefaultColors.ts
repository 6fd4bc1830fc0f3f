import { getColorCssValue, getCssPropertyForTextOnColor } from '#client/element/utils/elementColorStyleUtils.ts';
import { BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getBackground, getSecondaryColor } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCard } from '#common/elements/utils/elementTypeUtils.ts';

/** How plain text looks in a note of coloured paper, as CSS values. Nothing for any other element. */
export function getElementDefaultColors(element: MaybeElement) {
  const paper = isCard(element) ? getBackground(element)?.color : undefined;
  const defaultBackgroundColor = getColorCssValue(paper, BACKGROUND_COLORS);
  if (!defaultBackgroundColor) return undefined;

  const defaultTextColor =
    getColorCssValue(getSecondaryColor(element)) ?? getCssPropertyForTextOnColor(paper, true, BACKGROUND_COLORS);
  return { defaultTextColor, defaultBackgroundColor };
}
