// The selectors here walk the whole board: ask them when a popup opens or a drag begins, never in a subscription.

import { uniq } from 'es-toolkit';
import { COLORS_PER_ROW } from '#client/components/colors/popup/colorPopupConstants.ts';
import { getCurrentBoard } from '#client/currentBoard/currentBoardIdSelector.ts';
import { currentBoardDeepChildrenSelector } from '#client/element/selectors/currentBoardDeepChildrenSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { DEFAULT_SUGGESTED_COLORS } from '#common/colors/colorConstants.ts';
import { isHexColor } from '#common/colors/colorConversionUtil.ts';
import { getColorDefaultHexValue } from '#common/colors/elementColorFormatUtil.ts';
import { getColor, getDefaultColorPalette, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { isColorSwatch } from '#common/elements/utils/elementTypeUtils.ts';

const toHexColors = (list: unknown): string[] => (Array.isArray(list) ? list.filter(isHexColor) : []);

/** The main colours of the board's pictures, filled up from its palette. Never empty. */
export function getSuggestedColors(state: RootState): string[] {
  const pictureColors = currentBoardDeepChildrenSelector(state).flatMap((element) =>
    toHexColors(getImage(element)?.colors).slice(0, 2),
  );
  const palette = toHexColors(getDefaultColorPalette(getCurrentBoard(state)));
  return uniq([...pictureColors, ...(palette.length > 0 ? palette : DEFAULT_SUGGESTED_COLORS)]).slice(
    0,
    COLORS_PER_ROW,
  );
}

/** The suggested colours, then those that the board's swatches add. */
export function getPopupSuggestedColors(state: RootState): string[] {
  const swatchColors = currentBoardDeepChildrenSelector(state)
    .filter(isColorSwatch)
    .flatMap((swatch) => getColorDefaultHexValue(getColor(swatch)) ?? []);
  return uniq([...getSuggestedColors(state), ...swatchColors]).slice(0, 3 * COLORS_PER_ROW);
}
