import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, getPoint } from '#common/maths/geometry/point.ts';

export const clientPointToViewportPoint = (viewport: HTMLElement, point: Point) =>
  difference(viewport.getBoundingClientRect(), point);

/** The point to zoom about without a pointer. Enlarged, a view that is scrolled to an edge stays at that edge. */
export function calculateExternalScaleEventPosition(viewport: HTMLElement, scale: number): Point {
  const getPosition = (scroll: number, scrollLength: number, length: number) =>
    length * (scale > 1 && scrollLength > length ? scroll / (scrollLength - length) : 0.5);

  return getPoint(
    getPosition(viewport.scrollLeft, viewport.scrollWidth, viewport.clientWidth),
    getPosition(viewport.scrollTop, viewport.scrollHeight, viewport.clientHeight),
  );
}
