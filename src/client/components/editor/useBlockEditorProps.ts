import { useMemo } from 'react';
import { convertDraftToTiptap } from '#common/documentEditor/conversion/convertDraftToTiptap.ts';
import { isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import type { RawContent } from '#common/documentEditor/rawContent.ts';
import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import type { LiveTextProps } from '../documentEditor/elementTextTypes.ts';
import { getTextEdit } from '../documentEditor/live/useTextDraft.ts';
import { toBlockContent } from './customRichUtils/rawConversion.ts';
import type { QuorvineEditorProps } from './quorvineEditor/QuorvineEditor.tsx';

/** Puts what an element's view tells its text into the terms of the block editor. */
export function useBlockEditorProps(props: LiveTextProps): Omit<QuorvineEditorProps, 'plugins'> {
  const { textContent: stored, startCaret, onSubmit } = props;
  const dispatch = useAppDispatch();
  const textContent = useMemo(() => toBlockContent(stored), [stored]);
  // Somebody else may have saved the text as nodes meanwhile. Such a text does not go back to blocks.
  const inStoredFormat = (raw: RawContent) => (isTiptapContent(stored) ? convertDraftToTiptap(raw) : raw);

  function submit(raw: RawContent) {
    if (!onSubmit || !doesEditorJsonHaveText(raw)) return false;
    return !!unlessRefused(() => {
      onSubmit(inStoredFormat(raw));
      return true;
    });
  }

  function takeStartCaret() {
    const caret = startCaret.current;
    startCaret.current = null;
    return caret === 'last' ? 0 : (caret ?? undefined);
  }

  return {
    textContent,
    takeStartCaret,
    isEditable: props.isEditable,
    isEditing: props.isEditing,
    placeholder: props.placeholder,
    filterQuery: props.searchQuery,
    editorRef: props.editorRef,
    saveContent: (raw, transactionId) => props.saveContent(inStoredFormat(raw), transactionId),
    getEdit: (raw, before) => getTextEdit(props.place, inStoredFormat(raw), inStoredFormat(before)),
    onSubmit: submit,
    onActivity: props.onActivity,
    onEmptyBackspace: props.onEmptyBackspace,
    createNewCard: props.onCommandEnter,
    onAppUndo: () => dispatch(undoAction()),
    onAppRedo: () => dispatch(redoAction()),
  };
}
