import { minBy } from 'es-toolkit';
import { asNum } from '#common/maths/geometry/dimensionUtil.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { difference, getPoint, reverseScale, round, scale, translate } from '#common/maths/geometry/point.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import type { CanvasReturnState } from '../canvasReturnStateService.ts';
import { getCanvasElementRect } from '../layout/canvasElementRects.ts';
import { areasMeet, getCanvasElementBoxes, type PlaneArea } from '../layout/elementBoxes.ts';
import { getElementScrollPosition } from '../utils/scrollToContentUtils.ts';

function getTopLeftElementRectUnlessInView(state: RootState, view: PlaneArea) {
  const boxes = getCanvasElementBoxes(state);
  if (boxes.some((box) => areasMeet(box, view))) return undefined;

  const topLeft = minBy(boxes, (box) => box.left + box.top);
  return topLeft && getCanvasElementRect(state, topLeft.id);
}

/** Where to scroll when the current board opens: to where the user left it, unless nothing would be seen there. */
export function getContentVisibleScrollPosition(
  state: RootState,
  saved: CanvasReturnState | undefined,
  viewport: Size,
): Point {
  const gridSize = getGridSize(state);
  const origin = getCurrentBoardCanvasOrigin(state);
  const savedScroll = getPoint(asNum(saved?.scrollLeft), asNum(saved?.scrollTop));
  const corner = translate(saved?.canvasOrigin ?? origin, savedScroll);

  const rect = getTopLeftElementRectUnlessInView(state, asRect({ ...corner, ...reverseScale(gridSize, viewport) }));
  return rect ? getElementScrollPosition(rect, viewport) : round(scale(gridSize, difference(origin, corner)));
}
