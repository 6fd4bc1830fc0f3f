import { sortBy } from 'es-toolkit';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import {
  isElementInList,
  isElementInTrashSection,
  isElementOnCanvas,
} from '#common/elements/utils/elementLocationUtils.ts';
import { getRenderedCanvasPositionPx } from '#common/elements/utils/elementPositionUtils.ts';
import { getElementId, getElementIds, getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, round, scale, translate } from '#common/maths/geometry/point.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { getDefaultCanvasElementSize } from '../../canvas/layout/defaultElementSize.ts';
import { canvasZoomScaleSelector } from '../../canvas/store/canvasZoomSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { layOutInRows } from '../attachments/layOutInRows.ts';
import { getElementSize } from '../elementSize.ts';
import { getElements } from '../selectors/elementSelector.ts';
import type { ElementDragItem } from './dndTypes.ts';
import { getElementDragOrigin, NO_DRAG_OFFSET } from './dragPositionUtils.ts';
import { getDomElements } from './elementDragUtils.ts';

type DragStart = {
  element: ImQVElement;
  draggedElements: ImQVElement[];
  lineEnds?: ImQVElement[];
  initialClientOffset: Point;
  initialSourceClientOffset: Point;
};

/**
 * Answers how far an element's corner lies from that of the grabbed one, at zoom 1. On a canvas the stored positions
 * tell: they are exact, and they exist for elements that are too far away to be drawn.
 */
function makeGetDistance(start: DragStart, gridSize: number, zoomScale: number) {
  const nodes = getDomElements();
  return (element: ImQVElement): Point => {
    if (isElementOnCanvas(element) && isElementOnCanvas(start.element)) {
      return getRenderedCanvasPositionPx(getPosition(element), getPosition(start.element), gridSize);
    }
    // In a long list, a placeholder holds the place of an element that is not drawn.
    const id = getElementId(element) ?? '';
    const box = (nodes.get(id) ?? document.getElementById(getDomElementId(id)))?.getBoundingClientRect();
    return box ? scale(1 / zoomScale, difference(start.initialSourceClientOffset, box)) : NO_DRAG_OFFSET;
  };
}

/** More elements than these would stand on the canvas in a column that nobody can look over. */
const LONGEST_COLUMN = 10;

/** Answers the distances of a list's elements that are set out anew: many of them in rows, as dropped files are. */
function makeGetDistanceSetOut(
  { element, draggedElements }: DragStart,
  getShownDistance: (element: ImQVElement) => Point,
  gridSize: number,
) {
  const inOrder = sortBy(draggedElements, [(dragged) => getShownDistance(dragged).y]);
  // A list makes its elements narrower, and lower with that, than they will be on the canvas.
  const sizes = inOrder.map((dragged) => {
    const { width, height } = getDefaultCanvasElementSize(dragged);
    return { width, height: Math.max(height, getElementSize(dragged, gridSize).height / gridSize) };
  });
  const corners = layOutInRows(sizes, NO_DRAG_OFFSET, sizes.length > LONGEST_COLUMN ? undefined : 1);
  const getCorner = (dragged: ImQVElement) => corners[inOrder.indexOf(dragged)] ?? NO_DRAG_OFFSET;
  return (dragged: ImQVElement) => scale(gridSize, difference(getCorner(element), getCorner(dragged)));
}

/** Whether the element lies in a board's own list, such as its inbox, where the canvas's zoom does not reach. */
function isBesideCanvas(state: RootState, element: ImQVElement) {
  const branch = getBranchElements(getElements(state), getElementId(element));
  return (
    isElementInTrashSection(element) || isElementInList(branch.find((_element, index) => isBoard(branch[index + 1])))
  );
}

export function buildElementDragItem(state: RootState, start: DragStart) {
  const { element, draggedElements, lineEnds = [] } = start;
  const gridSize = getGridSize(state);
  const zoomScaleOnDragSource = isBesideCanvas(state, element) ? 1 : canvasZoomScaleSelector(state);
  const fromList = isElementInList(element) || isElementInTrashSection(element);
  const scaledGrabOffset = getElementDragOrigin({ ...start, item: { element, fromList }, gridSize });

  // The offset is in whole pixels, so that every element's own is rounded to the grid in the same direction.
  const grabbedOffset = round(scale(-1 / zoomScaleOnDragSource, scaledGrabOffset));
  const getShownDistance = makeGetDistance(start, gridSize, zoomScaleOnDragSource);
  // What lies flat in a list becomes a tile on the canvas, and would cover the name of the one above.
  const isSetOut =
    !draggedElements.some(isElementOnCanvas) &&
    (draggedElements.length > LONGEST_COLUMN || draggedElements.some(isIconViewLike));
  const getDistance = isSetOut ? makeGetDistanceSetOut(start, getShownDistance, gridSize) : getShownDistance;

  const draggedElementIds = getElementIds(draggedElements);

  const item: ElementDragItem = {
    element,
    draggedElements,
    draggedElementIds,
    lineEnds,
    unscaledElementOffsetsMap: Object.fromEntries(
      [...draggedElements, ...lineEnds].map((each) => [
        getElementId(each),
        translate(grabbedOffset, getDistance(each)),
      ]),
    ),
    zoomScaleOnDragSource,
    hoveredTypesRegistry: {},
    fromList,
    dragStartTimestamp: getCurrentTime(),
  };
  return { item, scaledGrabOffset };
}
