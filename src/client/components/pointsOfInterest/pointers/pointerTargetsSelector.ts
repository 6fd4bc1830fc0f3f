import { scale } from '#common/maths/geometry/point.ts';
import { translate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getCanvasElementRect } from '../../../canvas/layout/canvasElementRects.ts';
import { getCanvasZoom } from '../../../canvas/store/canvasSelector.ts';
import type { RootState } from '../../../store/storeTypes.ts';
import type { PointOfInterest } from '../pointsOfInterest.ts';
import type { PointerTarget } from './pointerGeometry.ts';

/** Those of the points that lie on the canvas, in pixels of its scroll area. */
export function getPointerTargets(state: RootState, points: readonly PointOfInterest[]): PointerTarget[] {
  const zoom = getCanvasZoom(state);
  return points.flatMap(({ id, count, holderId }) => {
    const rect = getCanvasElementRect(state, holderId);
    return rect ? { id, count, rect: translate(zoom.translation, scale(zoom.scale, rect)) } : [];
  });
}
