import { minBy, sumBy } from 'es-toolkit';
import { getCollapsed } from '#common/elements/utils/elementPropertyUtils.ts';
import { isListContainer } from '#common/elements/utils/elementTypeUtils.ts';
import { asNum } from '#common/maths/geometry/dimensionUtil.ts';
import type { Point, Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { difference, getPoint, reverseScale, round, scale, translate } from '#common/maths/geometry/point.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { elementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import type { CanvasReturnState } from '../canvasReturnStateService.ts';
import { getCanvasElementRect } from '../layout/canvasElementRects.ts';
import { getDefaultCanvasElementSize } from '../layout/defaultElementSize.ts';
import { areasMeet, type ElementBox, getCanvasElementBoxes, type PlaneArea } from '../layout/elementBoxes.ts';

const DEFAULT_POSITION_PADDING = 30;

const elementVisibleOrBoardEmpty = (boxes: readonly ElementBox[], view: PlaneArea, isVisible: typeof areasMeet) =>
  boxes.length === 0 || boxes.some((box) => isVisible(box, view));

/** Whether half of the range is in view, or fills half of it. */
const isSpanShown = (start: number, end: number, viewStart: number, viewEnd: number) =>
  2 * (Math.min(end, viewEnd) - Math.max(start, viewStart)) >= Math.min(end - start, viewEnd - viewStart);

const isWellVisible = (box: PlaneArea, view: PlaneArea) =>
  isSpanShown(box.left, box.right, view.left, view.right) && isSpanShown(box.top, box.bottom, view.top, view.bottom);

/** An element with room before it is centred across the viewport; any other goes near the top left corner. */
function getElementScrollPosition({ x, y, width }: Rect, viewport: Size): Point {
  const centringMargin = (viewport.width - width) / 2;
  const hasRoom = centringMargin > 0 && x > centringMargin && y > centringMargin;
  const margin = hasRoom ? centringMargin : DEFAULT_POSITION_PADDING;
  return getPoint(x - margin, y - margin);
}

/** Until a column has been measured, only its cards tell how far down it reaches. */
function reachToLastCard(state: RootState, box: ElementBox): PlaneArea {
  if (!isListContainer(box.element) || getCollapsed(box.element)) return box;
  const cards = (elementGraphSelector(state)[box.id] ?? []).map((id) => getElements(state).get(id));
  const length = sumBy(cards, (card) => getDefaultCanvasElementSize(card).height);
  return { ...box, bottom: Math.max(box.bottom, box.top + length) };
}

/**
 * Where to scroll when the current board opens: to where the user left it, unless nothing would be seen there.
 * On a first visit the edge of an element is not enough.
 */
export function getContentVisibleScrollPosition(
  state: RootState,
  saved: CanvasReturnState | undefined,
  viewport: Size,
): Point {
  const gridSize = getGridSize(state);
  const origin = getCurrentBoardCanvasOrigin(state);
  const savedScroll = getPoint(asNum(saved?.scrollLeft), asNum(saved?.scrollTop));
  const corner = translate(saved?.canvasOrigin ?? origin, savedScroll);

  const boxes = getCanvasElementBoxes(state);
  const view = asRect({ ...corner, ...reverseScale(gridSize, viewport) });
  const isShowingContent =
    elementVisibleOrBoardEmpty(boxes, view, saved ? areasMeet : isWellVisible) ||
    (saved && boxes.some((box) => areasMeet(reachToLastCard(state, box), view)));
  const topLeft = isShowingContent ? undefined : minBy(boxes, (box) => box.left + box.top);
  const rect = topLeft && getCanvasElementRect(state, topLeft.id);
  return rect ? getElementScrollPosition(rect, viewport) : round(scale(gridSize, difference(origin, corner)));
}
