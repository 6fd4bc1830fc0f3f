import { sortBy } from 'es-toolkit';
import type { ElementMove } from '#common/elements/elementActionTypes.ts';
import type { ElementLike, ElementLocation } from '#common/elements/elementModel.ts';
import { DEFAULT_INCREMENT } from '#common/elements/listOrderScores/scoreCalculator.ts';
import { isElementInList, isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { sortByScoreProperty } from '#common/elements/utils/elementSortUtils.ts';
import { getX, getY } from '#common/maths/geometry/dimensionUtil.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { translate } from '#common/maths/geometry/point.ts';
import { positionPixelsToGridPoints } from '../../utils/grid/gridUtils.ts';
import type { DragItem, ElementDragItem, ElementDropResult } from './dndTypes.ts';
import { toIds } from './draggedElements.ts';
import { NO_DRAG_OFFSET } from './dragPositionUtils.ts';

type Scales = { gridSize: number; zoomScaleOnDropTarget?: number };
type Drop = { item: ElementDragItem; dropResult: ElementDropResult };

/** How far from the position of a canvas drop the element lands, in whole grid units. */
export function getDropOffset(item: DragItem, elementId: string, { gridSize, zoomScaleOnDropTarget }: Scales): Point {
  const own = positionPixelsToGridPoints(item.unscaledElementOffsetsMap?.[elementId] ?? NO_DRAG_OFFSET, gridSize);
  if (!item.scaledCustomDragOffset || !zoomScaleOnDropTarget) return own;
  return translate(positionPixelsToGridPoints(item.scaledCustomDragOffset, gridSize * zoomScaleOnDropTarget), own);
}

function placeAt(location: ElementLocation, offset: Point, score: number): ElementLocation {
  const x = Math.round(getX(location.position) + offset.x);
  const y = Math.round(getY(location.position) + offset.y);
  return { ...location, position: { x, y, score } };
}

/** Top to bottom as the elements stood on screen, which is the order that a list gives them. */
const getAcceptedIdsFromTop = ({ item, dropResult }: Drop) =>
  sortBy(
    (dropResult.acceptedElementIds ?? []).map((id) => ({ id, top: item.unscaledElementOffsetsMap?.[id]?.y ?? 0 })),
    ['top'],
  ).map(({ id }) => id);

/** On a canvas the group keeps its arrangement and its stacking, and lands above `highestScore`. */
export function buildElementMovesArray({
  gridSize,
  highestScore,
  ...drop
}: Drop & { gridSize: number; highestScore: number }): ElementMove[] {
  const { item, dropResult } = drop;
  const { location, zoomScaleOnDropTarget } = dropResult;
  if (!location) return [];

  const ids = getAcceptedIdsFromTop(drop);
  if (!isLocationOnCanvas(location)) return ids.map((id) => ({ id, location: { ...location } }));

  const layers = new Map(item.draggedElementIds.map((id, index) => [id, index + 1]));
  return ids.map((id) => {
    const offset = getDropOffset(item, id, { gridSize, zoomScaleOnDropTarget });
    return { id, location: placeAt(location, offset, highestScore + (layers.get(id) ?? 0) * DEFAULT_INCREMENT) };
  });
}

/** The to-dos of the dropped lists, list by list. */
export function buildTaskListOntoTasksMovesArray({
  getChildren,
  ...drop
}: Drop & { getChildren: (listId: string) => ElementLike[] }): ElementMove[] {
  const { location } = drop.dropResult;
  if (!location) return [];

  return getAcceptedIdsFromTop(drop)
    .flatMap((listId) => toIds(getChildren(listId).filter(isElementInList).sort(sortByScoreProperty)))
    .map((id) => ({ id, location: { ...location } }));
}
