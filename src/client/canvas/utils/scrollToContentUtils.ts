// Everything here is in pixels of the scaled document.
import type { Point, Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';

const DEFAULT_POSITION_PADDING = 30;

/** An element with room before it is centred across the viewport; any other goes near the top left corner. */
export function getElementScrollPosition({ x, y, width }: Rect, viewport: Size): Point {
  const centringMargin = (viewport.width - width) / 2;
  const hasRoom = centringMargin > 0 && x > centringMargin && y > centringMargin;
  const margin = hasRoom ? centringMargin : DEFAULT_POSITION_PADDING;
  return getPoint(x - margin, y - margin);
}
