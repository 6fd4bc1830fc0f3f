import { compact } from 'es-toolkit';
import { getBranchElements, getElementPathIds } from '#common/elements/utils/elementBranchUtils.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementIds, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Rect } from '#common/maths/geometry/geometryTypes.ts';
import { getBoundingRect, isOverlapping } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { afterDrawing } from '../../components/collision/afterDrawing.ts';
import { measurementsRegistry } from '../../components/measurementsStore/measurementsRegistry.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCanvasContentRect, getCanvasElementRect } from '../layout/canvasElementRects.ts';
import { getCanvasElementBoxes } from '../layout/elementBoxes.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { clientRectToCanvasRect } from '../utils/canvasCoordinates.ts';

const MARGIN_PX = 20;

/** How far to scroll along one axis. What is larger than the view stays as it is, if any of it can be seen. */
function getWay(start: number, size: number, length: number) {
  if (size + 2 * MARGIN_PX > length) return start < length && start + size > 0 ? 0 : start - MARGIN_PX;
  return Math.min(start - MARGIN_PX, 0) || Math.max(start + size + MARGIN_PX - length, 0);
}

/** Scrolls as little as it takes to show the elements, whether or not they are in the page. */
export const revealOnCanvas =
  (ids: readonly string[]): AppThunk =>
  (_dispatch, getState) => {
    const viewport = measurementsRegistry.getCanvasViewportDomElement();
    const rects = compact(ids.map((id) => getCanvasElementRect(getState(), id)));
    if (!viewport || rects.length === 0) return;

    const { scale, translation } = getCanvasZoom(getState());
    const { x, y, width, height } = getBoundingRect(rects);
    const left = getWay(x * scale + translation.x - viewport.scrollLeft, width * scale, viewport.clientWidth);
    const top = getWay(y * scale + translation.y - viewport.scrollTop, height * scale, viewport.clientHeight);
    if (left || top) viewport.scrollBy({ left, top, behavior: 'instant' });
  };

/** Waits a frame for a canvas that may have to grow for the elements. */
export const revealOnceDrawn =
  (ids: readonly string[]): AppThunk =>
  (dispatch) =>
    void globalThis.requestAnimationFrame?.(() => dispatch(revealOnCanvas(ids)));

/** The ids of what stands on the canvas in view, and is or holds one of the elements. */
function getShownIds(state: RootState, ids: readonly string[]) {
  const placed = compact(ids.map((id) => getBranchElements(getElements(state), id).find(isElementOnCanvas)));
  return getElementIds(placed.filter((element) => getParentId(element) === getCurrentBoardId(state)));
}

function isAnyInView(state: RootState, ids: readonly string[]) {
  const viewport = measurementsRegistry.getCanvasViewportDomElement();
  const view = viewport && clientRectToCanvasRect(viewport, viewport.getBoundingClientRect(), getCanvasZoom(state));
  return getShownIds(state, ids).some((id) => isOverlapping(view, getCanvasElementRect(state, id)));
}

/**
 * For elements that are about to change: scrolls to them, unless one of them is in view before or after that. Whoever is
 * writing stays with the text.
 */
export const revealUnseen =
  (ids: readonly string[]): AppThunk =>
  (dispatch, getState) => {
    if (isCurrentlyEditing(getState()) || isAnyInView(getState(), ids)) return;
    globalThis.requestAnimationFrame?.(() => {
      if (isAnyInView(getState(), ids)) return;
      const shownIds = getShownIds(getState(), ids);
      dispatch(revealOnCanvas(shownIds));
      // Between elements that lie far apart there may be nothing to see, so the view goes on to one of them.
      dispatch(revealOnCanvas(shownIds.slice(0, 1)));
    });
  };

/** `formerRect` is where the element was, in case it is gone. */
const returnFromBelow =
  (id: string, formerRect: Rect | undefined): AppThunk =>
  (_dispatch, getState) => {
    const state = getState();
    const viewport = measurementsRegistry.getCanvasViewportDomElement();
    if (!viewport) return;
    const { scale, translation } = getCanvasZoom(state);
    const toScroll = (y: number) => y * scale + translation.y;
    const { y, height } = getCanvasContentRect(state);
    if (viewport.scrollTop <= toScroll(y + height)) return;

    const pathIds = getElementPathIds(getElements(state), id);
    const box = getCanvasElementBoxes(state).find((each) => pathIds.includes(each.id));
    const rect = box ? getCanvasElementRect(state, box.id) : formerRect;
    if (rect && toScroll(rect.y) < viewport.scrollTop) viewport.scrollTop = toScroll(rect.y) - MARGIN_PX;
  };

/**
 * For an element that is about to change or to go. It may have been so long that the view would then stand below all that
 * is on the board: it goes back up to where the element begins.
 */
export const stayBesideElement =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const formerRect = getCanvasElementRect(getState(), id);
    // The sizes are known a moment after the drawing.
    afterDrawing(() => setTimeout(() => dispatch(returnFromBelow(id, formerRect))));
  };
