import { isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';
import type { RichText } from '#common/elements/elementModel.ts';
import {
  getCaption,
  getElementId,
  getElementType,
  getShowCaption,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isColorSwatch } from '#common/elements/utils/elementTypeUtils.ts';
import { analyticsEvent } from '../../analytics/analyticsGateway.ts';
import { editElement, updateSelectedElements } from '../../element/actions/elementEditActions.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { finishEditingElement } from '../../element/editing/currentlyEditingActions.ts';
import { getCurrentlyEditingEditorKey } from '../../element/editing/currentlyEditingSelector.ts';
import { CAPTION_EDITOR_KEY } from '../../element/editing/elementEditorUtils.ts';
import { getSelectedRenderedElements } from '../../element/selection/selectedElementsSelector.ts';
import { getElementByIdSelector } from '../../element/selectors/elementSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';

const changeCaption =
  (showCaption: boolean) =>
  ({ elementId }: { elementId: string }) =>
    updateElement({ id: elementId, changes: { showCaption } });

export const setShowCaption = changeCaption(true);
export const setHideCaption = changeCaption(false);

type CaptionEdit = { elementId: string; caption: RichText; transactionId?: number };

export const saveCaptionContent =
  ({ elementId, caption, transactionId }: CaptionEdit): AppThunk =>
  (dispatch, getState) => {
    // A swatch's caption follows the name of its colour until it has been edited.
    const marks = isColorSwatch(getElementByIdSelector(getState(), { elementId })) && { captionModified: true };
    dispatch(updateElement({ id: elementId, changes: { caption, ...marks }, transactionId }));
  };

/** Empties a caption of nothing but line breaks, which is only a gap below its element. It stays while it is written. */
export const removeBlankCaption =
  (elementId: string): AppThunk =>
  (dispatch, getState) => {
    const caption = getCaption(getElementByIdSelector(getState(), { elementId }));
    const isBlank = isTiptapContent(caption) && (caption.content?.length ?? 0) > 1 && !doesEditorJsonHaveText(caption);
    if (!isBlank) return;
    const showCaption = getCurrentlyEditingEditorKey(getState()) === CAPTION_EDITOR_KEY;
    const options = { silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID };
    const expected = { changes: { caption } };
    dispatch(updateElement({ id: elementId, changes: { caption: null, showCaption }, expected, ...options }));
  };

/** Gives all selected elements the opposite of the first one's state. A lone caption that is still empty is edited. */
export const toggleCaption = (): AppThunk => (dispatch, getState) => {
  const elements = getSelectedRenderedElements(getState());
  const first = elements.first();
  const showCaption = !getShowCaption(first);
  dispatch(updateSelectedElements({ changes: { showCaption } }));
  analyticsEvent(`${showCaption ? 'added' : 'removed'}-${getElementType(first)}-caption`);

  const id = getElementId(first);
  if (!id || elements.size > 1) return;
  if (!showCaption) dispatch(finishEditingElement(id));
  else if (!doesEditorJsonHaveText(getCaption(first))) dispatch(editElement({ id, editorKey: CAPTION_EDITOR_KEY }));
};
