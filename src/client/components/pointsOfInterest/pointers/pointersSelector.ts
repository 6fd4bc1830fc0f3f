import { getCanvasElementRect } from '#client/canvas/layout/canvasElementRects.ts';
import { getCanvasZoom } from '#client/canvas/store/canvasZoomSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { scale } from '#common/maths/geometry/point.ts';
import { translate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import type { PointOfInterest } from '../pointsOfInterest.ts';
import type { Pointer } from './pointerTypes.ts';

/** Pointers for those of the points that lie on the canvas, in pixels of its scroll area. */
export function getPointers(state: RootState, points: readonly PointOfInterest[]): Pointer[] {
  const zoom = getCanvasZoom(state);
  return points.flatMap(({ holderId, ...point }) => {
    const rect = getCanvasElementRect(state, holderId);
    return rect ? [{ ...point, targetRect: translate(zoom.translation, scale(zoom.scale, rect)) }] : [];
  });
}
