import { convertElementDraftContentToTiptap } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { isRawContent } from '#common/documentEditor/getEditorType.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getCaption, getElementId, getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { updateElement } from '../../../element/actions/elementUpdateActions.ts';
import { getSelectedElements } from '../../../element/selection/selectedElementsSelector.ts';
import type { AppThunk, RootState } from '../../../store/storeTypes.ts';
import { getNewTransactionId } from '../../../utils/undoRedo/undoRedoTransactionManager.ts';

const hasBlockText = (element: MaybeElement) => [getTextContent(element), getCaption(element)].some(isRawContent);

function getElementDraftToTiptapChanges(element: MaybeElement) {
  const [textContent, caption] = [getTextContent(element), getCaption(element)];
  return {
    ...(isRawContent(textContent) && { textContent: convertElementDraftContentToTiptap(textContent, 'textContent') }),
    ...(isRawContent(caption) && { caption: convertElementDraftContentToTiptap(caption, 'caption') }),
  };
}

export const isBlockTextSelected = (state: RootState) => getSelectedElements(state).some(hasBlockText);

/** In one undo step. A text that is in the node format already is left alone. */
export const convertSelectionToTiptap = (): AppThunk => (dispatch, getState) => {
  const transactionId = getNewTransactionId();
  for (const element of getSelectedElements(getState()).filter(hasBlockText)) {
    const changes = getElementDraftToTiptapChanges(element);
    dispatch(updateElement({ id: getElementId(element) ?? '', changes, transactionId }));
  }
};
