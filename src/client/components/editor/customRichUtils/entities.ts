import { type ContentState, EditorState, Modifier, type SelectionState } from 'draft-js';
import {
  areRangesOverlapping,
  type EditorPoint,
  type EditorRange,
  getSelectionBlockMap,
  getSelectionRange,
} from './selection.ts';

/** The ranges come in document order. An entity that runs over the end of a block into the next has one range. */
function getEntityRanges(content: ContentState, entityKey: string): EditorRange[] {
  const ranges: EditorRange[] = [];
  for (const block of content.getBlocksAsArray()) {
    const key = block.getKey();
    const before = content.getBlockBefore(key);
    block.findEntityRanges(
      (character) => character.getEntity() === entityKey,
      (startOffset, endOffset) => {
        const last = ranges.at(-1);
        const runsOn =
          startOffset === 0 && last?.endKey === before?.getKey() && last?.endOffset === before?.getLength();
        if (last && runsOn) Object.assign(last, { endKey: key, endOffset });
        else ranges.push({ startKey: key, startOffset, endKey: key, endOffset });
      },
    );
  }
  return ranges;
}

/** The entity of the character after the point. */
export function getEntityAtPoint(editorState: EditorState, { key, offset }: EditorPoint) {
  const content = editorState.getCurrentContent();
  const entityKey = content.getBlockForKey(key).getEntityAt(offset);
  return entityKey ? { entityKey, entity: content.getEntity(entityKey) } : undefined;
}

/** An entity may stand in several places: this is the one that the range touches, or else the first. */
export function getClosestEntityRange(editorState: EditorState, range: EditorRange, entityKey: string) {
  const content = editorState.getCurrentContent();
  const ranges = getEntityRanges(content, entityKey);
  return ranges.find((entityRange) => areRangesOverlapping(content.getBlockMap(), entityRange, range)) ?? ranges.at(0);
}

export const getClosestEntityRangeToSelection = (editorState: EditorState, entityKey: string) =>
  getClosestEntityRange(editorState, getSelectionRange(editorState.getSelection()), entityKey);

export function getEntityAndRangeAtPoint(editorState: EditorState, point: EditorPoint) {
  const found = getEntityAtPoint(editorState, point);
  const place = { startKey: point.key, startOffset: point.offset, endKey: point.key, endOffset: point.offset };
  const entityRange = found && getClosestEntityRange(editorState, place, found.entityKey);
  return entityRange && { ...found, entityRange };
}

/** A caret finds the entity of the character before it; at the start of a block, that of the first. */
export function getFirstEntityInSelection(editorState: EditorState): string | null {
  const { startKey, startOffset, endKey, endOffset } = getSelectionRange(editorState.getSelection());
  for (const block of getSelectionBlockMap(editorState).valueSeq().toArray()) {
    const start = block.getKey() === startKey ? Math.max(startOffset - 1, 0) : 0;
    const end = block.getKey() === endKey ? Math.max(endOffset, 1) : block.getLength();
    for (let offset = start; offset < end; offset++) {
      const entityKey = block.getEntityAt(offset);
      if (entityKey) return entityKey;
    }
  }
  return null;
}

/** Without a key, the selected text loses its entities. */
export const setLink = (editorState: EditorState, selection: SelectionState, entityKey: string | null) =>
  EditorState.push(
    editorState,
    Modifier.applyEntity(editorState.getCurrentContent(), selection, entityKey),
    'apply-entity',
  );
