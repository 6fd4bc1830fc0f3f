import type { Editor } from '@tiptap/core';
import { getActiveTiptapEditor } from '#client/components/documentEditor/store/activeTiptapEditor.ts';
import { getActiveBlockEditor } from '#client/components/editor/store/activeBlockEditor.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { unlessRefused } from '../../actions/RefusedEditError.ts';

/** Hands over the text and empties the editor. An empty text is not sent, and a refused one stays. */
export function submitComment(editor: Editor) {
  const isSent = unlessRefused(() => editor.commands.submitOnDone());
  if (isSent) editor.commands.syncFromExternalStore(toTiptapContent(undefined));
}

export const submitActiveComment =
  (): AppThunk =>
  (_dispatch, _getState, { nodeEditorStore }) => {
    const editor = nodeEditorStore && getActiveTiptapEditor(nodeEditorStore.getState())?.instance;
    if (editor) submitComment(editor);
    else getActiveBlockEditor()?.submit();
  };
