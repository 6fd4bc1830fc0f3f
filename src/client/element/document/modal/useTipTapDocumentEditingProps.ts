import { useEffect, useRef } from 'react';
import type { StartCaret } from '#client/components/documentEditor/elementTextTypes.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { DOCUMENT_MODAL_EDITOR_KEY, DOCUMENT_MODAL_TITLE_EDITOR_KEY } from '#common/documents/documentConstants.ts';
import { editElement } from '../../actions/elementEditActions.ts';
import { finishEditingElement } from '../../editing/currentlyEditingActions.ts';
import { getCurrentlyEditingEditorKey, getCurrentlyEditingId } from '../../editing/currentlyEditingSelector.ts';

/** Which of the modal's two texts is being edited. Editing ends with the modal. */
export function useTipTapDocumentEditingProps(id: string) {
  const dispatch = useAppDispatch();
  const editorKey = useAppSelector(
    (state) => getCurrentlyEditingId(state) === id && getCurrentlyEditingEditorKey(state),
  );
  useEffect(() => () => dispatch(finishEditingElement(id)), [dispatch, id]);

  const startCaret = useRef<StartCaret>(null);
  const editText = () => dispatch(editElement({ id, editorKey: DOCUMENT_MODAL_EDITOR_KEY }));

  return {
    startCaret,
    isEditingText: editorKey === DOCUMENT_MODAL_EDITOR_KEY,
    isEditingTitle: editorKey === DOCUMENT_MODAL_TITLE_EDITOR_KEY,
    editText,
    editTitle: () => dispatch(editElement({ id, editorKey: DOCUMENT_MODAL_TITLE_EDITOR_KEY })),
    /** The text waits until the title is left, which would else take the focus back. */
    goOnFromTitle: () =>
      queueMicrotask(() => {
        startCaret.current ??= 'last';
        editText();
      }),
  };
}
