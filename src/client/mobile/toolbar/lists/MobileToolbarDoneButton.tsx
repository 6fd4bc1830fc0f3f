import { Button } from '#client/components/buttons/Button.tsx';
import { saveActiveEditor } from '#client/components/documentEditor/store/activeEditorActions.ts';
import { attemptUniversalCardConversion } from '#client/element/card/universalCard/universalCardActions.ts';
import { TASK_ONLY } from '#client/element/card/universalCard/universalCardText.ts';
import { submitActiveComment } from '#client/element/comment/commentEditor/submitComment.ts';
import { finishCurrentEditing } from '#client/element/editing/currentlyEditingActions.ts';
import {
  getCurrentlyEditingEditorKey,
  getCurrentlyEditingElement,
  getCurrentlyEditingId,
} from '#client/element/editing/currentlyEditingSelector.ts';
import { deselectAllElements } from '#client/element/selection/selectionActions.ts';
import { getNativePlugin } from '#client/platform/nativePlugins.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { classNames } from '#client/utils/classNames.ts';
import { DOCUMENT_MODAL_EDITOR_KEY, DOCUMENT_MODAL_TITLE_EDITOR_KEY } from '#common/documents/documentConstants.ts';
import { isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';

/**
 * "Done" sends a comment. A note that holds just an address or a colour converts itself as it is left; one that holds
 * just a tick box becomes a to-do here, which is then written.
 */
const finishWithElement = (): AppThunk => (dispatch, getState) => {
  dispatch(saveActiveEditor());
  const editedId = getCurrentlyEditingId(getState());
  if (editedId && dispatch(attemptUniversalCardConversion(editedId, TASK_ONLY))) return;

  const editorKey = getCurrentlyEditingEditorKey(getState());
  if (isCommentThread(getCurrentlyEditingElement(getState()))) dispatch(submitActiveComment());

  dispatch(finishCurrentEditing());
  const isInDocumentSheet = editorKey === DOCUMENT_MODAL_EDITOR_KEY || editorKey === DOCUMENT_MODAL_TITLE_EDITOR_KEY;
  if (!isInDocumentSheet) dispatch(deselectAllElements());
};

function hideKeyboard() {
  void getNativePlugin('Keyboard')?.hide();
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

export function MobileToolbarDoneButton({ className, onClick }: { className?: string; onClick: () => void }) {
  const dispatch = useAppDispatch();

  function handleClick() {
    onClick();
    dispatch(finishWithElement());
    hideKeyboard();
  }

  return (
    <Button className={classNames('MobileToolbarDoneButton', className)} onClick={handleClick}>
      Done
    </Button>
  );
}
