// Rectangles in pixels of the canvas document, before the zoom, whether or not the elements are in the page.

import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { scale } from '#common/maths/geometry/point.ts';
import { getBoundingRect } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { addPadding, reverseTranslate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { getGridSize, globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';
import { clientRectToCanvasRect } from '../utils/canvasCoordinates.ts';
import type { Zoom } from '../zoom/zoomConstants.ts';
import {
  type ElementBox,
  getCanvasContentArea,
  getCanvasElementBoxes,
  getElementBox,
  type PlaneArea,
} from './elementBoxes.ts';
import { getLineSpan } from './lineSpan.ts';

/** In grid units: a board's name is wider than its tile. */
const BOARD_TITLE_OVERHANG = 4;

const toDocumentRect = (area: PlaneArea, origin: Point, gridSize: number) =>
  scale(gridSize, reverseTranslate(origin, area));

function getBoxRect(state: RootState, box: ElementBox) {
  const area = box.isLine ? getLineSpan(getElements(state), box.element) : box;
  return toDocumentRect(area, getCurrentBoardCanvasOrigin(state), getGridSize(state));
}

export function getCanvasElementRect(state: RootState, elementId: string): Rect | undefined {
  const element = getElements(state).get(elementId);
  return element && isElementOnCanvas(element) ? getBoxRect(state, getElementBox(element)) : undefined;
}

/** The rectangle around all elements and the free ends of lines; without size on an empty canvas. */
export const getCanvasContentRect = createShallowSelector(
  getCanvasContentArea,
  getCurrentBoardCanvasOrigin,
  globalGridSizeSelector,
  (area, origin, gridSize) => (area ? toDocumentRect(area, origin, gridSize) : asRect(null)),
);

function getLineRect(lineId: string, viewport: HTMLElement, zoom: Zoom) {
  const path = document.getElementById(getDomElementId(lineId))?.querySelector('.line-path');
  return path ? clientRectToCanvasRect(viewport, path.getBoundingClientRect(), zoom) : undefined;
}

/** The rectangle around everything that is drawn, the names of boards and the paths of lines included. */
export function getElementsBoundingRect(state: RootState, viewport: HTMLElement, zoom: Zoom): Rect {
  const rects = getCanvasElementBoxes(state).flatMap((box) => {
    if (box.isLine) return getLineRect(box.id, viewport, zoom) ?? getBoxRect(state, box);
    const rect = getBoxRect(state, box);
    return isBoard(box.element) ? addPadding(BOARD_TITLE_OVERHANG * getGridSize(state), 0, rect) : rect;
  });
  return getBoundingRect(rects);
}
