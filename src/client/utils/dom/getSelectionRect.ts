import type { Rect } from '#common/maths/geometry/geometryTypes.ts';
import { BrowserEngine } from '#common/platform/platformTypes.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { getTextSelectionFocusElement } from './domSelectionUtils.ts';

// Engines that also report the blocks' own boxes when they are asked about a range across blocks.
const PIECEWISE_ENGINES: readonly BrowserEngine[] = [BrowserEngine.chrome, BrowserEngine.androidChrome];

function getClientRectsPiecewise(range: Range): DOMRect[] {
  const piece = range.cloneRange();
  const rects: DOMRect[] = [];
  for (let node: Node | null = range.endContainer; node; node = node.parentNode) {
    const isLastPiece = node === range.commonAncestorContainer;
    if (isLastPiece) piece.setStart(range.startContainer, range.startOffset);
    else piece.setStart(piece.endContainer, 0);

    rects.unshift(...piece.getClientRects());
    if (isLastPiece) return rects;
    piece.setEndBefore(node);
  }
  throw new Error('Found an unexpected detached subtree when getting range client rects.');
}

const getClientRects = (range: Range) =>
  PIECEWISE_ENGINES.includes(platformSingleton.browserEngine)
    ? getClientRectsPiecewise(range)
    : [...range.getClientRects()];

function getBoundingRect([first, ...others]: DOMRect[]): Rect | null {
  // A selection that starts at a line break begins with an empty rectangle at the end of the line before.
  const start = first?.width === 0 ? (others[0] ?? first) : first;
  if (!start) return null;

  let { top, right, bottom, left } = start;
  for (const rect of others.filter(({ width, height }) => width && height)) {
    top = Math.min(top, rect.top);
    right = Math.max(right, rect.right);
    bottom = Math.max(bottom, rect.bottom);
    left = Math.min(left, rect.left);
  }
  if (!top && !right && !bottom && !left) return null;
  return { x: left, y: top, top, right, bottom, left, width: right - left, height: bottom - top };
}

/** In client coordinates. A caret in an empty block has no rectangle of its own and gets the block's. */
export function getSelectionRect(): Rect | null {
  const selection = window.getSelection();
  const rect = selection?.rangeCount ? getBoundingRect(getClientRects(selection.getRangeAt(0))) : null;
  return rect ?? getTextSelectionFocusElement()?.getBoundingClientRect() ?? null;
}
