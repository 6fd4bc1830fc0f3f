import { toSwatchColorContent } from '#common/colorSwatches/colorSwatchContent.ts';
import { COLOR_DISPLAY_OPTIONS, COLOR_SPACES, type ColorDisplayOption } from '#common/colors/colorConstants.ts';
import type { ElementColor } from '#common/colors/colorConversionUtil.ts';
import { getColorName } from '#common/colors/colorNameUtil.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { ElementContent, ImQVElement } from '#common/elements/elementModel.ts';
import { getCaption, getColor, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { updateMultipleElements } from '../actions/elementUpdateActions.ts';
import { getElement, getElements } from '../selectors/elementSelector.ts';

const getNameCaption = (color: ElementColor) => convertSimpleStringToTiptapContent(getColorName(color) ?? '');

/** The content of a new swatch. */
export function getColorSwatchContent(color: string, display: ColorDisplayOption): ElementContent {
  const isOff = display === COLOR_DISPLAY_OPTIONS.OFF;
  return {
    ...toSwatchColorContent(color, isOff ? COLOR_SPACES.HEX : display),
    caption: getNameCaption(color),
    showCaption: true,
    showColorValue: !isOff,
  };
}

/** Renames captions that only named the old colour. Takes the swatches as they were before the change. */
export const renameRecoloredSwatches =
  (formerSwatches: ImQVElement[], transactionId: number): AppThunk =>
  (dispatch, getState) => {
    const updates = formerSwatches.flatMap((former) => {
      const id = getElementId(former);
      const swatch = getElement(getElements(getState()), id);
      const color = getColor(swatch);
      const oldName = getColorName(getColor(former));
      const isOutdated = getEditorJsonText(getCaption(swatch)) === oldName && getColorName(color) !== oldName;
      const expected = { changes: { caption: getCaption(swatch) } };
      return id && isOutdated ? [{ id, changes: { color, caption: getNameCaption(color) }, expected }] : [];
    });
    if (updates.length > 0) dispatch(updateMultipleElements({ updates, transactionId }));
  };
