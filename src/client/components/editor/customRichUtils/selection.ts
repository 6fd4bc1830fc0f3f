import { type BlockMap, type ContentBlock, type ContentState, EditorState, SelectionState } from 'draft-js';

export type EditorPoint = { key: string; offset: number };
/** The start is never after the end. */
export type EditorRange = { startKey: string; startOffset: number; endKey: string; endOffset: number };

/** A forward selection with the focus; a caret when no end is given. */
export const createSelection = (start: EditorPoint, end = start) =>
  SelectionState.createEmpty(start.key).merge({
    anchorOffset: start.offset,
    focusKey: end.key,
    focusOffset: end.offset,
    hasFocus: true,
  });

export const selectInBlock = (key: string, start: number, end = start) =>
  createSelection({ key, offset: start }, { key, offset: end });

/** A caret at that offset, or at the end of the block if that is shorter. */
export const getCaretIn = (block: ContentBlock, offset: number) =>
  selectInBlock(block.getKey(), Math.min(offset, block.getLength()));

export const getSelectionRange = (selection: SelectionState): EditorRange => ({
  startKey: selection.getStartKey(),
  startOffset: selection.getStartOffset(),
  endKey: selection.getEndKey(),
  endOffset: selection.getEndOffset(),
});

export const getRangeStartPoint = (range: EditorRange): EditorPoint => ({
  key: range.startKey,
  offset: range.startOffset,
});
export const getRangeEndPoint = (range: EditorRange): EditorPoint => ({ key: range.endKey, offset: range.endOffset });

/** The blocks from the one of the start to the one of the end, in order. */
export function getBlockMapForRange(
  blockMap: BlockMap,
  { startKey, endKey }: Pick<EditorRange, 'startKey' | 'endKey'>,
): BlockMap {
  const keys = blockMap.keySeq().toArray();
  return blockMap.slice(keys.indexOf(startKey), keys.indexOf(endKey) + 1).toOrderedMap();
}

export const getSelectionBlockMap = (editorState: EditorState) =>
  getBlockMapForRange(editorState.getCurrentContent().getBlockMap(), getSelectionRange(editorState.getSelection()));

/** Negative when the first point comes first. */
export function comparePoints(blockMap: BlockMap, a: EditorPoint, b: EditorPoint) {
  const keys = blockMap.keySeq().toArray();
  return keys.indexOf(a.key) - keys.indexOf(b.key) || a.offset - b.offset;
}

/** Ranges that only touch overlap too. */
export const areRangesOverlapping = (blockMap: BlockMap, a: EditorRange, b: EditorRange) =>
  comparePoints(blockMap, getRangeStartPoint(a), getRangeEndPoint(b)) <= 0 &&
  comparePoints(blockMap, getRangeStartPoint(b), getRangeEndPoint(a)) <= 0;

const getStartPoint = (content: ContentState) => ({ key: content.getFirstBlock().getKey(), offset: 0 });

function getEndPoint(content: ContentState) {
  const block = content.getLastBlock();
  return { key: block.getKey(), offset: block.getLength() };
}

export const getSelectionStateForContent = (content: ContentState) =>
  createSelection(getStartPoint(content), getEndPoint(content)).merge({ hasFocus: false });

export const getFocusStartSelection = (content: ContentState | undefined) =>
  content && createSelection(getStartPoint(content));

export const getFocusEndSelection = (content: ContentState) => createSelection(getEndPoint(content));

export function isAllBlockTextSelection(editorState: EditorState) {
  const { startKey, startOffset, endKey, endOffset } = getSelectionRange(editorState.getSelection());
  const length = editorState.getCurrentContent().getBlockForKey(startKey).getLength();
  return startKey === endKey && startOffset === 0 && endOffset === length && length > 0;
}

/** Whether the selection spans blocks, or is all of the only one. */
export function isBlockSelection(editorState: EditorState) {
  const selection = editorState.getSelection();
  if (selection.getStartKey() !== selection.getEndKey()) return true;
  return editorState.getCurrentContent().getBlockMap().size === 1 && isAllBlockTextSelection(editorState);
}

/** Makes the view show the selection, and gives the editor the focus. */
export const forceFocus = EditorState.forceSelection;

export const forceBlur = (editorState: EditorState) =>
  EditorState.acceptSelection(editorState, editorState.getSelection().merge({ hasFocus: false }));
