/*
 * Makes one block out of the selected ones and switches it between the given type and unstyled.
 * The text is replaced first and the type set on the result; only the finished content is pushed.
 * toCodeText also serves pastes, so joined and pasted code follow the same rules for line ends and
 * tabs.
 */
import { EditorState, Modifier } from 'draft-js';
import { editorGetCurrentBlock, mergeContent } from '../../customRichUtils/blocks.ts';
import { createSelection, getSelectionBlockMap } from '../../customRichUtils/selection.ts';
import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import { DEFAULT_INDENTATION } from '../../textConstants.ts';

/**
 * The optional `\n` makes a `\r\n` pair one match, so `a\r\nb` gets one line feed and not two.
 */
export const toCodeText = (text: string) => text.replace(/\r\n?/g, '\n').replaceAll('\t', DEFAULT_INDENTATION);

/** Joins the selected blocks into one of plain text, and toggles its type. One undo step. */
export function handleCodeBlockCommand(editorState: EditorState, blockType: string) {
  const selection = editorState.getSelection();
  const blocks = getSelectionBlockMap(editorState).valueSeq().toArray();
  const last = blocks[blocks.length - 1];
  // Runs from the start of the first block to the end of the last, so text outside a partial
  // selection is kept.
  const whole = createSelection(
    { key: selection.getStartKey(), offset: 0 },
    { key: last.getKey(), offset: last.getLength() },
  );
  const text = toCodeText(blocks.map((block) => block.getText()).join('\n'));
  const joined = Modifier.replaceText(editorState.getCurrentContent(), whole, text);

  // Asks the state before the change, as the new content has not been pushed yet.
  const type = editorGetCurrentBlock(editorState).getType() === blockType ? STYLE_COMMANDS.UNSTYLED : blockType;
  // A single block keeps its key, and with it the user's selection. After a join the later blocks
  // are gone, so the caret goes to the end of the joined text.
  const selectionAfter = blocks.length === 1 ? selection : joined.getSelectionAfter();
  const content = Modifier.setBlockType(joined, selectionAfter, type);
  return EditorState.push(editorState, mergeContent(content, { selectionBefore: selection }), 'change-block-type');
}
