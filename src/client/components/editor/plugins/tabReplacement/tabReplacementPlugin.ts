import { EditorState, Modifier } from 'draft-js';
import { editorGetCurrentBlock, isListBlockType, mergeContent } from '../../customRichUtils/blocks.ts';
import { selectInBlock } from '../../customRichUtils/selection.ts';
import { replaceSelectionWithText } from '../../customRichUtils/text.ts';
import { DEFAULT_INDENTATION } from '../../textConstants.ts';
import type { EditorPlugin } from '../pluginTypes.ts';

const STEP = DEFAULT_INDENTATION.length;

/** Indents or outdents the selected lines of the block in which the selection starts. They stay selected. */
function shiftLines(editorState: EditorState, isIndenting: boolean) {
  const block = editorGetCurrentBlock(editorState);
  const [key, text] = [block.getKey(), block.getText()];
  const selectionBefore = editorState.getSelection();
  const start = selectionBefore.getStartOffset();
  const end = selectionBefore.getEndKey() === key ? selectionBefore.getEndOffset() : text.length;
  const firstLineStart = text.slice(0, start).lastIndexOf('\n') + 1;
  const lineStarts = [0, ...Array.from(text.matchAll(/\n/g), ({ index }) => index + 1)]
    .filter((offset) => offset >= firstLineStart && offset <= end)
    .filter((offset) => isIndenting || text.startsWith(DEFAULT_INDENTATION, offset));
  if (lineStarts.length === 0) return editorState;

  const content = lineStarts.reduceRight(
    (shifted, offset) =>
      isIndenting
        ? Modifier.insertText(shifted, selectInBlock(key, offset), DEFAULT_INDENTATION)
        : Modifier.removeRange(shifted, selectInBlock(key, offset, offset + STEP), 'forward'),
    editorState.getCurrentContent(),
  );
  const move = (position: number) =>
    lineStarts
      .filter((offset) => offset <= position)
      .reduce((moved, offset) => moved + (isIndenting ? STEP : -Math.min(STEP, position - offset)), position);
  const selectionAfter = selectInBlock(key, move(start), move(end));
  return EditorState.push(editorState, mergeContent(content, { selectionBefore, selectionAfter }), 'remove-range');
}

/** Tab indents the text instead of moving the focus. */
export const tabReplacementPlugin: EditorPlugin = {
  keyBindingFn(event, { getEditorState, setEditorState }) {
    if (event.key !== 'Tab') return undefined;
    event.preventDefault();
    const editorState = getEditorState();
    if (isListBlockType(editorGetCurrentBlock(editorState).getType())) return undefined;
    const isTyped = !event.shiftKey && editorState.getSelection().isCollapsed();
    setEditorState(
      isTyped ? replaceSelectionWithText(editorState, DEFAULT_INDENTATION) : shiftLines(editorState, !event.shiftKey),
    );
    return undefined;
  },
};
