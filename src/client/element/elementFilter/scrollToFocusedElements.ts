import { compact, takeWhile } from 'es-toolkit';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId, getElementIds, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { scale } from '#common/maths/geometry/point.ts';
import { getBoundingRect } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { translate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getCanvasElementRect } from '../../canvas/layout/canvasElementRects.ts';
import { getCanvasZoom } from '../../canvas/store/canvasZoomSelector.ts';
import { CANVAS_VIEWPORT_ID } from '../../canvas/utils/canvasConstants.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { animateScrollIntoView } from '../../utils/animation/animateScrollIntoView.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { clientRectToScrollContentRect } from '../../utils/dom/scroll.ts';
import { getParentScrollableSection } from '../../utils/dom/scrollableParents.ts';
import { getElements } from '../selectors/elementSelector.ts';

const WORKSPACE_BOUNDS_MARGIN_RECT = { top: 200, right: 200, bottom: 300, left: 200 };
const SEARCH_POPUP_OPEN_MARGIN_RECT = { ...WORKSPACE_BOUNDS_MARGIN_RECT, right: 600 };

/** Far elements come into the page a moment after the canvas has been scrolled to them. */
const DRAWING_FRAMES = 20;

const isSearchPopupOpen = popupOpenSelector(PopupId.SEARCH);

/** An element far from the view has no node: it lies where it, or whatever holds it, stands on the canvas. */
function getUndrawnRect(state: RootState, elementId: string) {
  const holder = getBranchElements(getElements(state), elementId).find(
    (element) => getParentId(element) === getCurrentBoardId(state) && isElementOnCanvas(element),
  );
  const rect = getCanvasElementRect(state, getElementId(holder) ?? '');
  const zoom = getCanvasZoom(state);
  return rect && translate(zoom.translation, scale(zoom.scale, rect));
}

/** The element's node or, while that is not drawn, the one of what it lies in. */
function findNode(state: RootState, elementId = '') {
  const branch = getElementIds(getBranchElements(getElements(state), elementId));
  const idsOnBoard = takeWhile(branch, (id) => id !== getCurrentBoardId(state));
  return compact(idsOnBoard.map((id) => document.getElementById(getDomElementId(id))))[0];
}

/** The node of a line has no size: its label shows where it is, or else its stroke. */
const getLineMark = (node: Element) => node.querySelector('.LineLabel') ?? node.querySelector('.line-path');

function getRectInSection(state: RootState, section: HTMLElement, elementId: string) {
  const node = findNode(state, elementId);
  if (node && section.contains(node)) {
    const { height } = node.getBoundingClientRect();
    // Of a long table, its first hit says more than its top.
    const hit = height > section.clientHeight && node.querySelector('.SearchHighlightSpan');
    const shown = hit || (height === 0 && getLineMark(node)) || node;
    return clientRectToScrollContentRect(section, shown.getBoundingClientRect());
  }
  return section.id === CANVAS_VIEWPORT_ID ? getUndrawnRect(state, elementId) : undefined;
}

const isAnyDrawn = (ids: readonly string[]) => ids.some((id) => document.getElementById(getDomElementId(id)));

/**
 * Scrolls the section that holds the first of the elements: at first to the column in which they lie, where that is far from
 * the view. Returns the function that stops it.
 */
export function scrollToFocusedElements(state: RootState, ids: readonly string[]) {
  const section = getParentScrollableSection(findNode(state, ids[0])) ?? document.getElementById(CANVAS_VIEWPORT_ID);
  if (!(section instanceof HTMLElement)) return undefined;

  const targetRect = getBoundingRect(compact(ids.map((id) => getRectInSection(state, section, id))));
  let stop: (() => void) | undefined;
  function scrollOnceDrawn(framesLeft = DRAWING_FRAMES) {
    if (isAnyDrawn(ids)) stop = scrollToFocusedElements(state, ids);
    else if (framesLeft > 0) {
      const frame = requestAnimationFrame(() => scrollOnceDrawn(framesLeft - 1));
      stop = () => cancelAnimationFrame(frame);
    }
  }

  const onAnimationEnd = isAnyDrawn(ids) ? undefined : scrollOnceDrawn;
  const margins = isSearchPopupOpen(state) ? SEARCH_POPUP_OPEN_MARGIN_RECT : WORKSPACE_BOUNDS_MARGIN_RECT;
  const animation = { scrollableParent: section, targetRect, margins, interpolationFactor: 0.2 };
  // A level line has no height.
  if (targetRect.width || targetRect.height) stop = animateScrollIntoView({ ...animation, onAnimationEnd });
  if (!stop) onAnimationEnd?.();
  return () => stop?.();
}
