import { sortBy } from 'es-toolkit';
import type { ElementMove } from '#common/elements/elementActionTypes.ts';
import type { ElementLike, ElementLocation } from '#common/elements/elementModel.ts';
import { DEFAULT_INCREMENT } from '#common/elements/listOrderScores/scoreCalculator.ts';
import { isElementInList, isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { sortByScoreProperty } from '#common/elements/utils/elementSortUtils.ts';
import { getX, getY } from '#common/maths/geometry/dimensionUtil.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { translate } from '#common/maths/geometry/point.ts';
import { positionPixelsToGridPoints } from '../../utils/grid/gridUtils.ts';
import type { DragItem, ElementDragItem, ElementDropResult } from './dndTypes.ts';
import { NO_DRAG_OFFSET } from './dragPositionUtils.ts';

type Scales = { gridSize: number; zoomScaleOnDropTarget?: number };
type Drop = { item: ElementDragItem; dropResult: ElementDropResult };

/** How far from the position of a canvas drop the element lands, in whole grid units. */
export function getDropOffset(item: DragItem, elementId: string, { gridSize, zoomScaleOnDropTarget }: Scales): Point {
  const own = positionPixelsToGridPoints(item.unscaledElementOffsetsMap?.[elementId] ?? NO_DRAG_OFFSET, gridSize);
  if (!item.scaledCustomDragOffset || !zoomScaleOnDropTarget) return own;
  return translate(positionPixelsToGridPoints(item.scaledCustomDragOffset, gridSize * zoomScaleOnDropTarget), own);
}

/** The ids from top to bottom as the elements stood on screen, which is the order that a list gives them. */
const getAcceptedIdsFromTop = ({ item, dropResult }: Drop) =>
  sortBy(
    (dropResult.acceptedElementIds ?? []).map((id) => ({ id, top: item.unscaledElementOffsetsMap?.[id]?.y ?? 0 })),
    ['top'],
  ).map(({ id }) => id);

type ElementDrop = Drop & { gridSize: number; location: ElementLocation; elementId: string; score: number };

/** The place of one element on a canvas. Each adds its own offset, so that the group keeps its arrangement. */
function translateDropResultIntoElementCanvasLocation({ location, score, ...drop }: ElementDrop): ElementLocation {
  const { zoomScaleOnDropTarget } = drop.dropResult;
  const offset = getDropOffset(drop.item, drop.elementId, { gridSize: drop.gridSize, zoomScaleOnDropTarget });
  const x = Math.round(getX(location.position) + offset.x);
  const y = Math.round(getY(location.position) + offset.y);
  return { ...location, position: { x, y, score } };
}

const translateDropResultIntoElementLocation = (drop: ElementDrop): ElementLocation =>
  isLocationOnCanvas(drop.location) ? translateDropResultIntoElementCanvasLocation(drop) : { ...drop.location };

/** The moves of a drop. On a canvas the group keeps its stacking too, and lands above `highestScore`. */
export function buildElementMovesArray({
  highestScore,
  ...drop
}: Drop & { gridSize: number; highestScore: number }): ElementMove[] {
  const { location } = drop.dropResult;
  if (!location) return [];

  const { draggedElementIds, lineEnds = [] } = drop.item;
  const layers = new Map([...draggedElementIds, ...getElementIds(lineEnds)].map((id, index) => [id, index + 1]));
  return getAcceptedIdsFromTop(drop).map((id) => {
    const score = highestScore + (layers.get(id) ?? 0) * DEFAULT_INCREMENT;
    return { id, location: translateDropResultIntoElementLocation({ ...drop, location, elementId: id, score }) };
  });
}

/** The moves of the dropped lists' to-dos, list by list. */
export function buildTaskListOntoTasksMovesArray({
  getChildren,
  ...drop
}: Drop & { getChildren: (listId: string) => ElementLike[] }): ElementMove[] {
  const { location } = drop.dropResult;
  if (!location) return [];

  return getAcceptedIdsFromTop(drop)
    .flatMap((listId) => getElementIds(getChildren(listId).filter(isElementInList).sort(sortByScoreProperty)))
    .map((id) => ({ id, location: { ...location } }));
}
