import type { EditorState } from 'draft-js';
import { HANDLER_RETURN_VALUES } from '../../draftjsConstants.ts';
import type { PluginFunctions } from '../pluginTypes.ts';

/** A handler's answer: the input is taken if it has led to a state. */
export function handleWith(editor: PluginFunctions, editorState: EditorState | null | undefined) {
  if (!editorState) return HANDLER_RETURN_VALUES.notHandled;
  editor.setEditorState(editorState);
  return HANDLER_RETURN_VALUES.handled;
}
