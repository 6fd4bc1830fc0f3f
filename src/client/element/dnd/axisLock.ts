import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { DragSnapMode } from './dndConstants.ts';

/** The axis along which the pointer has come further. */
export const chooseSnapMode = (movement: Point): DragSnapMode =>
  Math.abs(movement.x) >= Math.abs(movement.y) ? DragSnapMode.SNAP_HORIZONTAL : DragSnapMode.SNAP_VERTICAL;

/** What must be added to the pointer's position to bring it back onto the axis. */
export const getSnapCorrection = (snapMode: DragSnapMode, movement: Point): Point => ({
  x: snapMode === DragSnapMode.SNAP_VERTICAL ? -movement.x : 0,
  y: snapMode === DragSnapMode.SNAP_HORIZONTAL ? -movement.y : 0,
});
