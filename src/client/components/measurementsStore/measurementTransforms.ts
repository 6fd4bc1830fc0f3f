import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import type { Zoom } from '../../canvas/zoom/zoomConstants.ts';

export function shiftInPlace<Box extends Rect>(rect: Box, { x, y }: Point): Box {
  rect.x += x;
  rect.left += x;
  rect.right += x;
  rect.y += y;
  rect.top += y;
  rect.bottom += y;
  return rect;
}

export function removeFeatureSuggestionsHeightInPlace<Box extends Rect>(rect: Box, height: number): Box {
  rect.height -= height;
  rect.bottom -= height;
  return rect;
}

const SCALED_KEYS = ['x', 'y', 'left', 'top', 'right', 'bottom', 'width', 'height'] as const;

/**
 * Moves, then scales, to whole pixels. The canvas scales first and moves then: to find where it shows a stored box,
 * pass its translation divided by its scale.
 */
function transformMeasurementsInPlace<Box extends Rect>(rect: Box, { scale, translation }: Zoom): Box {
  const box: Rect = shiftInPlace(rect, translation);
  // Adding 0 turns -0 into 0.
  for (const key of SCALED_KEYS) box[key] = Math.round(box[key] * scale) + 0;
  return rect;
}

/** Takes the zoom of the canvas out of a box. */
export const unTransformMeasurementsInPlace = <Box extends Rect>(rect: Box, { scale, translation }: Zoom): Box =>
  transformMeasurementsInPlace(rect, { scale: 1 / scale, translation: { x: -translation.x, y: -translation.y } });
