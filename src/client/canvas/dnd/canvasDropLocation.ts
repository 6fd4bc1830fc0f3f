import { BoardSection } from '#common/boards/boardConstants.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, scale, translate } from '#common/maths/geometry/point.ts';
import { getSnapCorrection } from '../../element/dnd/axisLock.ts';
import type { DropMonitor, LocationFn } from '../../element/dnd/dndTypes.ts';
import { dragAndDropState } from '../../element/dnd/dragAndDropStateSingleton.ts';
import { NO_DRAG_OFFSET } from '../../element/dnd/dragPositionUtils.ts';
import { getDropOffset } from '../../element/dnd/elementMoves.ts';
import { positionPixelsToGridPoints } from '../../utils/grid/gridUtils.ts';

export type CanvasGeometry = {
  boardId: string;
  gridSize: number;
  zoomScale: number;
  /** The board position, in grid units, at the corner of the canvas document, and where that corner is on screen. */
  origin: Point;
  documentCorner: Point;
};

/** The top left corner of the grabbed element's preview on screen, once it is shown at this zoom. */
function getPreviewCorner(monitor: DropMonitor, zoomScale: number): Point {
  const { scaledGrabOffset, snapMode } = dragAndDropState;
  const correction = getSnapCorrection(snapMode, monitor.getDifferenceFromInitialOffset() ?? NO_DRAG_OFFSET);
  const pointer = translate(correction, monitor.getClientOffset() ?? NO_DRAG_OFFSET);
  const zoomChange = zoomScale / (monitor.getItem().zoomScaleOnDragSource ?? 1);
  return difference(scale(zoomChange, scaledGrabOffset ?? NO_DRAG_OFFSET), pointer);
}

/** The position that puts the grabbed element on the grid point nearest to its preview. */
export const getCanvasDropLocation: LocationFn<CanvasGeometry> = (canvas, monitor) => {
  const { boardId, gridSize, zoomScale, origin, documentCorner } = canvas;
  const item = monitor.getItem();

  const cornerInDocument = difference(documentCorner, getPreviewCorner(monitor, zoomScale));
  const corner = translate(origin, positionPixelsToGridPoints(cornerInDocument, gridSize * zoomScale));
  // Each element adds its rounded offset later. Taking off the very same value leaves one rounding, not two.
  const offset = getDropOffset(item, getElementId(item.element) ?? '', { gridSize, zoomScaleOnDropTarget: zoomScale });
  return { parentId: boardId, section: BoardSection.CANVAS, position: difference(offset, corner) };
};
