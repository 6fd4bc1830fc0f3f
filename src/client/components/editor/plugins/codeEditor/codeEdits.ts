/*
 * Computes the edits for a code block, whose lines all lie in one block's text with line feeds
 * between them. getCaretLine finds the line to work on, and each edit then returns a new editor
 * state, or undefined to let the key have its usual effect. Edits that both remove and insert do
 * so in two pushes, the second built on the state that came out of the first.
 */
import { EditorState, Modifier } from 'draft-js';
import { editorGetCurrentBlock, mergeContent } from '../../customRichUtils/blocks.ts';
import { selectInBlock } from '../../customRichUtils/selection.ts';
import { insertNewline, replaceSelectionWithText } from '../../customRichUtils/text.ts';
import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import { DEFAULT_INDENTATION } from '../../textConstants.ts';
import { getIndentForLine, getLineAt } from './codeLines.ts';

const STEP = DEFAULT_INDENTATION.length;

/**
 * The default covers a caret at offset 0, where there is no character before it.
 */
const shouldIncreaseIndentation = (character = '') => ['{', '[', '(', ':'].includes(character);

export const hasSelectionInCodeBlock = (editorState: EditorState) =>
  editorGetCurrentBlock(editorState).getType() === STYLE_COMMANDS.CODE_BLOCK;

/**
 * `text` is the full line, `before` only its part up to the caret. In `a\n  b` at offset 4, start
 * is 2, text is `  b` and before is two spaces. For a selected range the offset is its start.
 */
export function getCaretLine(editorState: EditorState) {
  const blockText = editorGetCurrentBlock(editorState).getText();
  const offset = editorState.getSelection().getStartOffset();
  const line = getLineAt(blockText, offset);
  return { ...line, blockText, offset, before: blockText.slice(line.start, offset) };
}

/**
 * The count must not exceed the caret's offset. The real selection is put back as selectionBefore,
 * since an undo would otherwise select the removed range.
 */
function removeBeforeCaret(editorState: EditorState, count: number) {
  const selection = editorState.getSelection();
  const offset = selection.getStartOffset();
  const range = selectInBlock(selection.getStartKey(), offset - count, offset);
  const content = Modifier.removeRange(editorState.getCurrentContent(), range, 'backward');
  return EditorState.push(editorState, mergeContent(content, { selectionBefore: selection }), 'remove-range');
}

/** Ends the code: the caret's line goes, with the break before it, and a paragraph begins. */
export function leaveCodeBlock(editorState: EditorState) {
  const { start, offset } = getCaretLine(editorState);
  // With the empty line starting at 5 and the caret there, 5 - 4 = 1 removes just the break. In an
  // empty block the count is 0 and there is nothing to remove.
  const count = offset - Math.max(start - 1, 0);
  return insertNewline(count ? removeBeforeCaret(editorState, count) : editorState, STYLE_COMMANDS.UNSTYLED);
}

/**
 * Return leaves the code only from an empty last line with nothing selected. Elsewhere the new
 * line repeats the indentation of the current one, one step deeper if the character right before
 * the caret opens a bracket or is a colon.
 */
export function insertNewCodeLine(editorState: EditorState) {
  const { text, blockText, offset } = getCaretLine(editorState);
  if (!text && offset === blockText.length && editorState.getSelection().isCollapsed()) {
    return leaveCodeBlock(editorState);
  }
  const deeper = shouldIncreaseIndentation(blockText[offset - 1]) ? DEFAULT_INDENTATION : '';
  return replaceSelectionWithText(editorState, `\n${getIndentForLine(text)}${deeper}`);
}

/** Goes back to the previous stop, where a whole step of spaces stands before the caret. */
export function removeIndent(editorState: EditorState) {
  const { before } = getCaretLine(editorState);
  if (!editorState.getSelection().isCollapsed() || !before.endsWith(DEFAULT_INDENTATION)) return undefined;
  // The stop is counted in characters from the start of the line. If a step were 4, a caret at
  // column 6 would go back 2, and one at column 8, with remainder 0, a full 4.
  return removeBeforeCaret(editorState, before.length % STEP || STEP);
}

/** A closing bracket on a line of nothing but indentation goes one step back, unless the user has done that already. */
export function removeIndentOnCloseBrace(editorState: EditorState, bracket: string) {
  const { start, text, before, blockText } = getCaretLine(editorState);
  // Text after the caret counts too, so a bracket typed in front of code does not move the line.
  const isBlank = before !== '' && text === getIndentForLine(text);
  if (!editorState.getSelection().isCollapsed() || start === 0 || !isBlank) return undefined;
  // A line shallower than the one above has already been moved back. If a step were 4 and the line
  // above had 8 spaces, 8 here would become 4, but 4 would stay.
  if (text.length < getIndentForLine(getLineAt(blockText, start - 1).text).length) return undefined;
  return replaceSelectionWithText(removeBeforeCaret(editorState, Math.min(STEP, before.length)), bracket);
}
