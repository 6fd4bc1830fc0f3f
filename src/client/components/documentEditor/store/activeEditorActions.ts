import type { AppThunk } from '#client/store/storeTypes.ts';
import { getActiveBlockEditor } from '../../editor/store/activeBlockEditor.ts';
import { getActiveTiptapEditor } from './activeTiptapEditor.ts';

/** Saves the active editor's text, for whatever works on the stored one while the editor may still have the focus. */
export const saveActiveEditor =
  (): AppThunk =>
  (_dispatch, _getState, { nodeEditorStore }) => {
    getActiveBlockEditor()?.save();
    if (nodeEditorStore) getActiveTiptapEditor(nodeEditorStore.getState())?.instance.commands.flushPendingUpdate();
  };
