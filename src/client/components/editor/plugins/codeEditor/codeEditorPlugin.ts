/*
 * Sends input in a code block to the edits of codeEdits.ts and leaves all other input to the
 * plugins that follow. Each handler goes through inCodeBlock, which checks the current block, runs
 * the edit and gives the resulting state to handleWith. An edit that returns undefined has the
 * same effect as being outside code, so an ordinary Backspace or character takes its usual way.
 */
import type { EditorState } from 'draft-js';
import { replaceSelectionWithText } from '../../customRichUtils/text.ts';
import { DRAFT_COMMANDS } from '../../draftjsConstants.ts';
import type { EditorPlugin, PluginFunctions } from '../pluginTypes.ts';
import { handleWith } from '../utils/handleWith.ts';
import { hasSelectionInCodeBlock, insertNewCodeLine, removeIndent, removeIndentOnCloseBrace } from './codeEdits.ts';
import { toCodeText } from './handleCodeBlockCommand.ts';

/**
 * The whole input must be one closing bracket; `})` arriving as one piece does not match.
 */
const shouldAttemptIndentRemoval = (text: string) => ['}', ']', ')'].includes(text);

const inCodeBlock =
  <Input>(edit: (input: Input, editorState: EditorState) => EditorState | undefined) =>
  (input: Input, editorState: EditorState, editor: PluginFunctions) =>
    handleWith(editor, hasSelectionInCodeBlock(editorState) ? edit(input, editorState) : undefined);

/**
 * Pasted tabs become the default indentation, which is what removeIndent looks for. An empty paste
 * is passed on.
 */
const pasteCode = inCodeBlock((text: string | undefined, editorState) =>
  text ? replaceSelectionWithText(editorState, toCodeText(text)) : undefined,
);

/** Keeps the lines of a code block in that one block, and minds their indentation. */
export const codeEditorPlugin: EditorPlugin = {
  handleReturn: inCodeBlock((_event, editorState) => insertNewCodeLine(editorState)),
  handleKeyCommand: inCodeBlock((command, editorState) =>
    command === DRAFT_COMMANDS.BACKSPACE ? removeIndent(editorState) : undefined,
  ),
  handleBeforeInput: inCodeBlock((text, editorState) =>
    shouldAttemptIndentRemoval(text) ? removeIndentOnCloseBrace(editorState, text) : undefined,
  ),
  // The HTML version is ignored, since its blocks would break the code up.
  handlePastedText: (text, _html, editorState, editor) => pasteCode(text, editorState, editor),
};
