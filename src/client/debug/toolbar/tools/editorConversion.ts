import { updateElement } from '#client/element/actions/elementUpdateActions.ts';
import { getSelectedElements } from '#client/element/selection/selectedElementsSelector.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { getNewTransactionId } from '#client/utils/undoRedo/undoRedoTransactionManager.ts';
import {
  getElementDraftToTiptapChanges,
  getElementTiptapToDraftChanges,
} from '#common/documentEditor/conversion/elementConversionChanges.ts';
import { isRawContent, isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import { RICH_TEXT_KEYS } from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';

const getTexts = (element: MaybeElement) => RICH_TEXT_KEYS.map((key) => getContentField(element, key));
const hasBlockText = (element: MaybeElement) => getTexts(element).some(isRawContent);
const hasNodeText = (element: MaybeElement) => getTexts(element).some(isTiptapContent);

export const isBlockTextSelected = (state: RootState) => getSelectedElements(state).some(hasBlockText);
export const isNodeTextSelected = (state: RootState) => getSelectedElements(state).some(hasNodeText);

/** Converts the selection in one undo step. An element whose texts have that format already is left alone. */
const convertSelection =
  (needsIt: typeof hasBlockText, getChanges: typeof getElementDraftToTiptapChanges): AppThunk =>
  (dispatch, getState) => {
    const transactionId = getNewTransactionId();
    for (const element of getSelectedElements(getState()).filter(needsIt)) {
      dispatch(updateElement({ id: getElementId(element) ?? '', changes: getChanges(element), transactionId }));
    }
  };

export const convertSelectionToTiptap = () => convertSelection(hasBlockText, getElementDraftToTiptapChanges);
export const convertSelectionToDraft = () => convertSelection(hasNodeText, getElementTiptapToDraftChanges);
