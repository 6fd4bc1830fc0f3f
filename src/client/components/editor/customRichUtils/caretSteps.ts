import type { EditorState } from 'draft-js';
import type { EditorPoint } from './selection.ts';

/** Where only spaces are left, this is the first index outside the text. */
export function getNextNonSpaceCharacterIndex(text: string, offset: number, forward: boolean) {
  const step = forward ? 1 : -1;
  let index = offset + step;
  while (index >= 0 && index <= text.length && (text[index] ?? ' ') === ' ') index += step;
  return index;
}

/** The offset may lie outside the text. */
const getFollowingOffset = (text: string, offset: number, jump: boolean, forward: boolean) =>
  jump ? getNextNonSpaceCharacterIndex(text, offset, forward) : offset + (forward ? 1 : -1);

type GetPoint = (editorState: EditorState, point: EditorPoint, jump?: boolean) => EditorPoint;

/** Crossing into another block is one step. A jump goes on to the next character that is no space. */
const getFollowingPoint =
  (forward: boolean): GetPoint =>
  (editorState, point, jump = false) => {
    const content = editorState.getCurrentContent();
    let block = content.getBlockForKey(point.key);
    let offset = getFollowingOffset(block.getText(), point.offset, jump, forward);
    while (offset < 0 || offset > block.getLength()) {
      const next = forward ? content.getBlockAfter(block.getKey()) : content.getBlockBefore(block.getKey());
      if (!next) return { key: block.getKey(), offset: forward ? block.getLength() : 0 };
      block = next;
      offset = getFollowingOffset(block.getText(), forward ? -1 : block.getLength() + 1, jump, forward);
    }
    return { key: block.getKey(), offset };
  };

export const getNextPoint = getFollowingPoint(true);
export const getPreviousPoint = getFollowingPoint(false);

const getPointFromSelection =
  (getPoint: GetPoint) =>
  (editorState: EditorState, jump = false) => {
    const selection = editorState.getSelection();
    return getPoint(editorState, { key: selection.getFocusKey(), offset: selection.getFocusOffset() }, jump);
  };

export const getSelectionNextPoint = getPointFromSelection(getNextPoint);
export const getSelectionPreviousPoint = getPointFromSelection(getPreviousPoint);
