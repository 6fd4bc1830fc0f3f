import type { Rect } from '../geometry/geometryTypes.ts';
import { asRect } from '../geometry/rect/rectPropertyUtils.ts';
import type { HomogeneousPoint } from './matrixUtils.ts';

/** The corners, clockwise from the top left. */
export function convertToRectPoints(rect: Rect | null | undefined): HomogeneousPoint[] {
  const { left, top, right, bottom } = asRect(rect);
  return [
    [left, top, 1, 1],
    [right, top, 1, 1],
    [right, bottom, 1, 1],
    [left, bottom, 1, 1],
  ];
}

/** The rectangle between two corners. It is exact for corners that were only scaled and translated. */
export function convertToRect([topLeft, , bottomRight]: readonly HomogeneousPoint[]): Rect {
  const [left = 0, top = 0] = topLeft ?? [];
  const [right = 0, bottom = 0] = bottomRight ?? [];
  return { x: left, y: top, top, left, bottom, right, width: right - left, height: bottom - top };
}
