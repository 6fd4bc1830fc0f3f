import { type ContentState, EditorState, Modifier, type SelectionState } from 'draft-js';
import {
  areRangesOverlapping,
  type EditorPoint,
  type EditorRange,
  getSelectedBlocks,
  getSelectionRange,
} from './selection.ts';

/** In document order. An entity that runs over the end of a block into the next has one range. */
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

/** The entity of the character after the point, and the stretch of it in which that character stands. */
export function getEntityAndRangeAtPoint(content: ContentState, { key, offset }: EditorPoint) {
  const entityKey = content.getBlockForKey(key).getEntityAt(offset);
  if (!entityKey) return undefined;
  const point = { startKey: key, startOffset: offset, endKey: key, endOffset: offset };
  const entityRange = getEntityRanges(content, entityKey).find((range) =>
    areRangesOverlapping(content.getBlockMap(), range, point),
  );
  return entityRange && { entityKey, entity: content.getEntity(entityKey), entityRange };
}

/** A caret finds the entity of the character before it; at the start of a block, that of the first. */
export function getFirstEntityInSelection(editorState: EditorState): string | null {
  const { startKey, startOffset, endKey, endOffset } = getSelectionRange(editorState.getSelection());
  for (const block of getSelectedBlocks(editorState)) {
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
