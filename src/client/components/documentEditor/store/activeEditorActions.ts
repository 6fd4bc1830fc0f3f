import { getCurrentlyEditingElement } from '#client/element/editing/currentlyEditingSelector.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { isTable } from '#common/elements/utils/elementTypeUtils.ts';
import { getActiveBlockEditor } from '../../editor/store/activeBlockEditor.ts';
import { getActiveTiptapEditor } from './activeTiptapEditor.ts';

/** Saves the active editor's text, for whatever works on the stored one while the editor may still have the focus. */
export const saveActiveEditor =
  (): AppThunk =>
  (_dispatch, _getState, { nodeEditorStore }) => {
    getActiveBlockEditor()?.save();
    if (nodeEditorStore) getActiveTiptapEditor(nodeEditorStore.getState())?.instance.commands.flushPendingUpdate();
  };

/**
 * Makes an undo step of what was written before something else changes, and the writing goes on. A table's cell waits: it
 * would be closed, and the next letter would replace what was written in it.
 */
export const saveWritingApart = (): AppThunk => (dispatch, getState) => {
  if (!isTable(getCurrentlyEditingElement(getState()))) dispatch(saveActiveEditor());
};
