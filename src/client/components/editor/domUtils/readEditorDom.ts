import type { EditorState } from 'draft-js';
import { movePointIntoText } from '#client/utils/dom/movePointIntoText.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { editorGetCurrentBlock } from '../customRichUtils/blocks.ts';
import type { EditorPoint } from '../customRichUtils/selection.ts';
import { getBlockDiv } from './getBlockDiv.ts';

function getDomPosition({ x, y }: Point) {
  const position = document.caretPositionFromPoint?.(x, y);
  if (position) return { node: position.offsetNode, offset: position.offset };
  const range = document.caretRangeFromPoint?.(x, y);
  return range && { node: range.startContainer, offset: range.startOffset };
}

/** The place in the text that is nearest to a point of the window. */
export function getEditorPointAt(root: HTMLElement, point: Point): EditorPoint | undefined {
  const found = getDomPosition(movePointIntoText(root, point));
  if (!found || !root.contains(found.node)) return undefined;
  const element = found.node instanceof Element ? found.node : found.node.parentElement;
  const block = element?.closest<HTMLElement>('[data-block]');
  if (!block?.dataset.offsetKey) return undefined;

  const before = document.createRange();
  before.setStart(block, 0);
  before.setEnd(found.node, found.offset);
  return { key: block.dataset.offsetKey.replace(/-0-0$/, ''), offset: before.toString().length };
}

/** What an input method has written in place of the selection. The framework learns of it only afterwards. */
export function getComposedText(editorState: EditorState) {
  const block = editorGetCurrentBlock(editorState);
  const selection = editorState.getSelection();
  const text = block.getText();
  const before = text.slice(0, selection.getStartOffset());
  const after = text.slice(selection.getEndOffset());
  const drawn = getBlockDiv(block.getKey())?.textContent ?? '';
  // A line feed at the very end is drawn twice.
  const shown = after.endsWith('\n') ? drawn.slice(0, -1) : drawn;
  return shown.startsWith(before) && shown.endsWith(after)
    ? shown.slice(before.length, shown.length - after.length)
    : '';
}
