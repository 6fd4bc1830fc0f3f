import {
  type ContentBlock,
  type ContentState,
  type DraftRemovalDirection,
  EditorState,
  Modifier,
  type SelectionState,
} from 'draft-js';
import { STYLE_COMMANDS } from '../richText/richTextConstants.ts';
import { getSelectionBlockMap, selectInBlock } from './selection.ts';

export type BlockData = Record<string, unknown>;

const LIST_TYPES: readonly string[] = [STYLE_COMMANDS.CHECKLIST, STYLE_COMMANDS.ORDERED_LIST, STYLE_COMMANDS.LIST];

/** The framework has no classes for items deeper than this. */
const MAX_LIST_DEPTH = 4;

export const isListBlockType = (type: string) => LIST_TYPES.includes(type);

/** Contents and blocks are persistent records, which their types do not tell. */
const mergeRecord = <Value>(record: Value, fields: object) =>
  (record as { merge(fields: object): Value }).merge(fields);

export const mergeContent = mergeRecord<ContentState>;

export const editorGetCurrentBlock = (editorState: EditorState) =>
  editorState.getCurrentContent().getBlockForKey(editorState.getSelection().getStartKey());

export const getCurrentBlockType = (editorState: EditorState) => editorGetCurrentBlock(editorState).getType();

export const getEditorBlockCount = (editorState: EditorState) => editorState.getCurrentContent().getBlockMap().size;

/** The text before the selection, in the block where that starts. */
export const contentStateGetTextPriorTo = (content: ContentState, selection: SelectionState) =>
  content.getBlockForKey(selection.getStartKey()).getText().slice(0, selection.getStartOffset());

export const editorGetTextPriorToSelection = (editorState: EditorState) =>
  contentStateGetTextPriorTo(editorState.getCurrentContent(), editorState.getSelection());

/** Whether the content is one plain paragraph whose trimmed text passes the test. */
export function contentIsOnly(content: ContentState, test: (text: string) => boolean) {
  const isPlain = content.getBlockMap().size === 1 && content.getFirstBlock().getType() === STYLE_COMMANDS.UNSTYLED;
  return isPlain && test(content.getPlainText().trim());
}

export const editorIsOnly = (editorState: EditorState, test: (text: string) => boolean) =>
  contentIsOnly(editorState.getCurrentContent(), test);

/** Two empty blocks count as text, and so does what an input method is composing. */
export const isEmptyEditor = (editorState: EditorState) =>
  !editorState.getCurrentContent().hasText() && !editorState.isInCompositionMode();

export function updateContentStateMultiBlockMetadata(
  content: ContentState,
  keys: string[],
  data: BlockData,
): ContentState {
  let blockMap = content.getBlockMap();
  for (const key of keys) {
    const block = blockMap.get(key);
    if (block) blockMap = blockMap.set(key, mergeRecord(block, { data: block.getData().merge(data) }));
  }
  return mergeContent(content, { blockMap });
}

function updateMultiBlockMetadata(editorState: EditorState, blocks: ContentBlock[], data: BlockData) {
  const selection = editorState.getSelection();
  const keys = blocks.map((block) => block.getKey());
  const content = mergeContent(updateContentStateMultiBlockMetadata(editorState.getCurrentContent(), keys, data), {
    selectionBefore: selection,
    selectionAfter: selection,
  });
  return EditorState.push(editorState, content, 'change-block-data');
}

export const updateBlockMetadata = (editorState: EditorState, block: ContentBlock, data: BlockData) =>
  updateMultiBlockMetadata(editorState, [block], data);

export const updateSelectionBlockMetadata = (editorState: EditorState, data: BlockData) =>
  updateMultiBlockMetadata(editorState, getSelectionBlockMap(editorState).valueSeq().toArray(), data);

/** Nests the selected items of lists by one level more or less. An item is at most one level below the one above it. */
export function shiftListItems(editorState: EditorState, shift: 1 | -1) {
  const selection = editorState.getSelection();
  const content = editorState.getCurrentContent();
  const items = getSelectionBlockMap(editorState)
    .valueSeq()
    .toArray()
    .filter((block) => isListBlockType(block.getType()));
  const above = content.getBlockBefore(selection.getStartKey());
  const deepest = above && isListBlockType(above.getType()) ? Math.min(above.getDepth() + 1, MAX_LIST_DEPTH) : 0;
  if (items.length === 0 || (shift > 0 && items[0].getDepth() >= deepest)) return editorState;

  let blockMap = content.getBlockMap();
  for (const item of items) {
    const depth = Math.min(Math.max(item.getDepth() + shift, 0), MAX_LIST_DEPTH);
    blockMap = blockMap.set(item.getKey(), mergeRecord(item, { depth }));
  }
  const shifted = mergeContent(content, { blockMap, selectionBefore: selection, selectionAfter: selection });
  return EditorState.push(editorState, shifted, 'adjust-depth');
}

/** Carries out a trigger at the start of a block: the text before the caret goes, and the block takes the type. */
export function changeCurrentBlockType(editorState: EditorState, type: string, data: BlockData = {}) {
  const selection = editorState.getSelection();
  const key = selection.getStartKey();
  const trigger = selectInBlock(key, 0, selection.getEndOffset());
  const cleared = Modifier.removeRange(editorState.getCurrentContent(), trigger, 'forward');
  const typed = Modifier.setBlockType(cleared, cleared.getSelectionAfter(), type);
  return EditorState.push(editorState, updateContentStateMultiBlockMetadata(typed, [key], data), 'change-block-type');
}

export function removeBlockStyle(editorState: EditorState) {
  const content = editorState.getCurrentContent();
  const plain = Modifier.setBlockType(content, editorState.getSelection(), STYLE_COMMANDS.UNSTYLED);
  return EditorState.push(editorState, plain, 'change-block-type');
}

/** Empties a block, which stays with its type and data. */
const clearCurrentBlockText = (content: ContentState, key: string) =>
  Modifier.removeRange(content, selectInBlock(key, 0, content.getBlockForKey(key).getLength()), 'forward');

function deleteCurrentBlock(content: ContentState, key: string, direction: DraftRemovalDirection) {
  const before = content.getBlockBefore(key);
  const after = content.getBlockAfter(key);
  const blockMap = content.getBlockMap().delete(key);
  if (before && (direction === 'backward' || !after)) {
    return mergeContent(content, { blockMap, selectionAfter: selectInBlock(before.getKey(), before.getLength()) });
  }
  if (after) return mergeContent(content, { blockMap, selectionAfter: selectInBlock(after.getKey(), 0) });
  return clearCurrentBlockText(content, key);
}

/** Removes a block, whose neighbours keep their types. The only block is emptied instead. */
export function removeEntireBlock(editorState: EditorState, key: string, direction: DraftRemovalDirection) {
  const content = deleteCurrentBlock(editorState.getCurrentContent(), key, direction);
  const selectionBefore = editorState.getSelection();
  return EditorState.push(editorState, mergeContent(content, { selectionBefore }), 'remove-range');
}
