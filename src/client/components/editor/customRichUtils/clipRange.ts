/*
 * Cuts a selection out of a content, and gets the selected text by making the same cut on
 * everything around it. Each cut works on the range in document order, so the direction of the
 * selection does not matter. The caret travels in the new content as its selection after, where
 * the editor command reads it to place the focus.
 */
import { type ContentState, EditorState, Modifier, type SelectionState } from 'draft-js';
import { mergeContent } from './blocks.ts';
import {
  createSelection,
  forceFocus,
  getBlockMapForRange,
  getRangeEndPoint,
  getRangeStartPoint,
  getSelectionRange,
  getSelectionStateForContent,
  selectInBlock,
} from './selection.ts';

/** Removes a range. Whole blocks go with their text, and a block that is cut at its start keeps its type. */
export function clipRange(content: ContentState, selection: SelectionState): ContentState {
  const range = getSelectionRange(selection);
  const blocks = getBlockMapForRange(content.getBlockMap(), range).valueSeq().toArray();
  const endsAtBlockEnd = range.endOffset === content.getBlockForKey(range.endKey).getLength();
  // An end block that is not used up stays with its rest: in bc, def, a range from the start of bc
  // to offset 2 of def removes bc and leaves f.
  const removed = endsAtBlockEnd ? blocks : blocks.slice(0, -1);
  // A start inside a block means that the two rests have to be joined, and a content must keep at
  // least one block, so the framework's removal serves both cases.
  if (range.startOffset > 0 || removed.length === content.getBlockMap().size) {
    return Modifier.removeRange(content, selection, 'forward');
  }

  const following = endsAtBlockEnd ? content.getBlockAfter(range.endKey) : content.getBlockForKey(range.endKey);
  const before = content.getBlockBefore(range.startKey) ?? content.getFirstBlock();
  // With nothing following, the range reached the end of the content. Some block stands before it
  // then, since the case where all go has been dealt with.
  const caret = following ? selectInBlock(following.getKey(), 0) : selectInBlock(before.getKey(), before.getLength());
  const cut = Modifier.removeRange(content, selectInBlock(range.endKey, 0, range.endOffset), 'forward');
  return mergeContent(cut, {
    blockMap: removed.reduce((map, block) => map.delete(block.getKey()), cut.getBlockMap()),
    selectionBefore: selection,
    selectionAfter: caret,
  });
}

export function removeSelection(editorState: EditorState) {
  const content = clipRange(editorState.getCurrentContent(), editorState.getSelection());
  return forceFocus(EditorState.push(editorState, content, 'remove-range'), content.getSelectionAfter());
}

/** The selected text as a content of its own, without the blocks that the selection only touches. */
export function getSelectedTextContentState(content: ContentState, selection: SelectionState): ContentState {
  const range = getSelectionRange(selection);
  const whole = getSelectionRange(getSelectionStateForContent(content));
  // The tail goes first, because cutting the front would shift the end offset when both points lie
  // in one block.
  const withoutTail = clipRange(content, createSelection(getRangeEndPoint(range), getRangeEndPoint(whole)));
  return clipRange(withoutTail, createSelection(getRangeStartPoint(whole), getRangeStartPoint(range)));
}
