import { EditorState } from 'draft-js';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { KEY_CODES } from '#client/utils/keyboard/keyConstants.ts';
import { HANDLER_RETURN_VALUES } from '../../draftjsConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';

const APP_UNDO_CUSTOM_DRAFT_COMMAND = 'app-undo';
const APP_REDO_CUSTOM_DRAFT_COMMAND = 'app-redo';

/** When the editor's own history is used up, undo and redo go on with the application's. */
export const undoRedoHelperPlugin: EditorPlugin = {
  // A saved change is a step of the application's history, and leaves the editor's: undone in both, it would come back.
  onSave({ getEditorState, setEditorState }) {
    const editorState = getEditorState();
    // The last change is forgotten, so that the next one begins a new step.
    const undoStack = editorState.getUndoStack().clear();
    setEditorState(EditorState.set(editorState, { undoStack, lastChangeType: null }));
  },

  keyBindingFn(event, { getEditorState }) {
    if (event.keyCode !== KEY_CODES.Z || !hasCommandModifier(event) || event.altKey) return undefined;
    if (event.shiftKey) return getEditorState().getRedoStack().isEmpty() ? APP_REDO_CUSTOM_DRAFT_COMMAND : undefined;
    return getEditorState().getUndoStack().isEmpty() ? APP_UNDO_CUSTOM_DRAFT_COMMAND : undefined;
  },

  handleKeyCommand(command, _editorState, { getProps }) {
    if (command === APP_UNDO_CUSTOM_DRAFT_COMMAND) getProps().onAppUndo?.();
    else if (command === APP_REDO_CUSTOM_DRAFT_COMMAND) getProps().onAppRedo?.();
    else return undefined;
    return HANDLER_RETURN_VALUES.handled;
  },
};
