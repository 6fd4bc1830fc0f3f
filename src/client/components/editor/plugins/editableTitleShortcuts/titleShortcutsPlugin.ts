/*
 * Lets the keyboard lead out of a title and keeps its text in one block. Every way out goes
 * through saveAndLeave, which has the text saved and then tells the owner, if it listens, which
 * key was used. Return is always handled here, so the framework never splits the block, and Shift
 * with Return puts a line feed into the text instead.
 */
import type { TitleLeaveKey } from '#client/element/titleEditor/titleLeaveContext.ts';
import { insertSoftNewline, replaceSelectionWithText } from '../../customRichUtils/text.ts';
import { HANDLER_RETURN_VALUES } from '../../draftjsConstants.ts';
import type { EditorPlugin, PluginFunctions } from '../pluginTypes.ts';
import { handleWith } from '../utils/handleWith.ts';

const NEWLINE_REGEX = /\r\n?|\n/g;

/** Saves without delay, so that the next key already reaches whatever is edited next. */
function saveAndLeave({ getProps }: PluginFunctions, key: TitleLeaveKey) {
  getProps().saveCurrentContent();
  getProps().leaveTitle?.(key);
}

/** Return, Tab, and an arrow at the end leave a title. A paste arrives as one line. */
export const titleShortcutsPlugin: EditorPlugin = {
  keyBindingFn(event, editor) {
    const editorState = editor.getEditorState();
    const selection = editorState.getSelection();
    // Comparing with the last block relies on the title having just one. In an empty title both
    // values are 0, so an arrow leaves at once.
    const isAtEnd = selection.getStartOffset() === editorState.getCurrentContent().getLastBlock().getLength();
    const isTab = event.key === 'Tab';
    if (isTab || (isAtEnd && (event.key === 'ArrowDown' || event.key === 'ArrowRight'))) {
      // Otherwise the browser would add its own focus step or caret move to what the owner does.
      event.preventDefault();
      event.stopPropagation();
      saveAndLeave(editor, isTab ? (event.shiftKey ? 'Shift-Tab' : 'Tab') : 'Arrow');
    }
    // Leaving has already happened as a side effect, so no command is needed.
    return undefined;
  },

  handleReturn(event, editorState, editor) {
    if (event.shiftKey) return handleWith(editor, insertSoftNewline(editorState));
    event.stopPropagation();
    saveAndLeave(editor, 'Enter');
    return HANDLER_RETURN_VALUES.handled;
  },

  // `a\r\nb\n` arrives as `a b`: each break becomes one space and the outer ones are trimmed.
  handlePastedText: (text, _html, editorState, editor) =>
    handleWith(editor, text ? replaceSelectionWithText(editorState, text.replace(NEWLINE_REGEX, ' ').trim()) : null),
};
