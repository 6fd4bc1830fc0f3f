import type { EditorState } from 'draft-js';
import type { KeyboardEvent } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { KEY_CODES } from '#client/utils/keyboard/keyConstants.ts';
import { updateSelectionBlockMetadata } from '../../customRichUtils/blocks.ts';
import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import { handleStyleCommand } from '../../store/editorCommands.ts';
import type { EditorPlugin } from '../pluginTypes.ts';
import { handleWith } from '../utils/handleWith.ts';
import {
  canBlockTypeAlignCenter,
  cycleThroughHighlightStyles,
  getCodeCommand,
  getToggledCentering,
  isCentered,
} from './styleCommands.ts';

const { ALIGN_CENTER, BLOCKQUOTE, CODE, CODE_BLOCK, HIGHLIGHT, SMALL_TEXT, STRIKETHROUGH } = STYLE_COMMANDS;

/** Keys that go with the command key and Shift. 7, 8 and B are those that the toolbar names for both editors. */
const BLOCK_TYPE_KEYS: Record<number, string | undefined> = {
  [KEY_CODES[0]]: STYLE_COMMANDS.UNSTYLED,
  [KEY_CODES[1]]: STYLE_COMMANDS.LARGE_HEADING,
  [KEY_CODES[2]]: STYLE_COMMANDS.HEADING,
  [KEY_CODES[7]]: STYLE_COMMANDS.ORDERED_LIST,
  [KEY_CODES[8]]: STYLE_COMMANDS.LIST,
  [KEY_CODES[9]]: SMALL_TEXT,
  [KEY_CODES.B]: BLOCKQUOTE,
  [KEY_CODES.O]: STYLE_COMMANDS.ORDERED_LIST,
  [KEY_CODES.U]: STYLE_COMMANDS.LIST,
};

const TOGGLED_STYLES = new Set([...Object.values(BLOCK_TYPE_KEYS), CODE_BLOCK, CODE, STRIKETHROUGH]);

function getBlockCommand({ keyCode, shiftKey }: KeyboardEvent, editorState: EditorState) {
  // Together with Shift this key changes the size of everything on the board, also from within a text.
  if (keyCode === KEY_CODES.PERIOD && !shiftKey) return getCodeCommand(editorState);
  if (keyCode === KEY_CODES.SINGLE_QUOTE) return BLOCKQUOTE;
  if (keyCode === KEY_CODES.BACK_SLASH) return ALIGN_CENTER;
  return shiftKey ? BLOCK_TYPE_KEYS[keyCode] : undefined;
}

function getInlineCommand({ keyCode, shiftKey }: KeyboardEvent) {
  if (keyCode === KEY_CODES.J) return HIGHLIGHT;
  if (keyCode === KEY_CODES.PERIOD && !shiftKey) return CODE;
  return keyCode === KEY_CODES.X && shiftKey ? STRIKETHROUGH : undefined;
}

function runCommand(styleCommand: string, editorState: EditorState) {
  if (styleCommand === ALIGN_CENTER) return updateSelectionBlockMetadata(editorState, getToggledCentering(editorState));
  if (styleCommand === HIGHLIGHT) return cycleThroughHighlightStyles(editorState);
  return TOGGLED_STYLES.has(styleCommand) ? handleStyleCommand(editorState, { styleCommand }) : undefined;
}

/** The formatting keys beyond the framework's own bold, italic and underline. */
export const createStyleShortcutsPlugin = ({ enableBlockStyles }: { enableBlockStyles: boolean }): EditorPlugin => ({
  keyBindingFn(event, editor) {
    // AltGr, which types the backslash on many keyboards, comes as Control with Alt.
    if (!hasCommandModifier(event) || event.altKey) return undefined;
    return (enableBlockStyles && getBlockCommand(event, editor.getEditorState())) || getInlineCommand(event);
  },
  handleKeyCommand: (command, editorState, editor) => handleWith(editor, runCommand(command, editorState)),
  blockStyleFn: (block) =>
    classNames({
      'small-text': block.getType() === SMALL_TEXT,
      'center-text': isCentered(block) && canBlockTypeAlignCenter(block.getType()),
    }) || undefined,
});
