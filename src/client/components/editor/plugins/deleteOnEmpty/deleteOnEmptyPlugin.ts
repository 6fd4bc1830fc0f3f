import type { EditorState } from 'draft-js';
import { KEYS } from '#client/utils/keyboard/keyConstants.ts';
import {
  editorGetCurrentBlock,
  isEmptyEditor,
  isListBlockType,
  removeBlockStyle,
} from '../../customRichUtils/blocks.ts';
import { HANDLER_RETURN_VALUES } from '../../draftjsConstants.ts';
import { BLOCK_METADATA, STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';
import { handleWith } from '../utils/handleWith.ts';

const EMPTY_DELETE = 'empty-delete';
const EMPTY_BACKSPACE = 'empty-backspace';
const REMOVE_BLOCK_STYLE = 'remove-block-style';

/** A new heading note counts as plain, so that one key removes it. */
function isEmptyEditorStyle(editorState: EditorState) {
  const block = editorGetCurrentBlock(editorState);
  return block.getType() === STYLE_COMMANDS.UNSTYLED || !!block.getData().get(BLOCK_METADATA.IGNORE_FOR_DELETE);
}

/** What Backspace does at the start of a styled first block, or of the first item of a list. */
function getDeleteCommandForPopulatedEditor(editorState: EditorState) {
  const selection = editorState.getSelection();
  const block = editorGetCurrentBlock(editorState);
  const type = block.getType();
  if (type === STYLE_COMMANDS.UNSTYLED || !selection.isCollapsed() || selection.getStartOffset() > 0) return undefined;
  const before = editorState.getCurrentContent().getBlockBefore(block.getKey());
  return !before || (isListBlockType(type) && before.getType() !== type) ? REMOVE_BLOCK_STYLE : undefined;
}

/** Backspace and Delete in an empty editor ask its owner to remove what the text belongs to. */
export const deleteOnEmptyPlugin: EditorPlugin = {
  keyBindingFn(event, { getEditorState }) {
    const isBackspace = event.key === KEYS.BACKSPACE;
    if (!isBackspace && event.key !== 'Delete') return undefined;
    const editorState = getEditorState();
    if (!isEmptyEditor(editorState)) return isBackspace ? getDeleteCommandForPopulatedEditor(editorState) : undefined;

    event.stopPropagation();
    if (!isEmptyEditorStyle(editorState)) return REMOVE_BLOCK_STYLE;
    return isBackspace ? EMPTY_BACKSPACE : EMPTY_DELETE;
  },

  handleKeyCommand(command, editorState, editor) {
    if (command === REMOVE_BLOCK_STYLE) return handleWith(editor, removeBlockStyle(editorState));
    if (command !== EMPTY_BACKSPACE && command !== EMPTY_DELETE) return undefined;
    const { saveCurrentContent, onEmptyBackspace } = editor.getProps();
    saveCurrentContent();
    onEmptyBackspace?.({ forward: command === EMPTY_DELETE });
    return HANDLER_RETURN_VALUES.handled;
  },
};
