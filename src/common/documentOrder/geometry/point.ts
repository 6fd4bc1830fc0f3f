import type { Point } from '../../maths/geometry/geometryTypes.ts';
import { getPoint } from '../../maths/geometry/point.ts';

type Axis = keyof Point;

export const getXDelta = (a: Point, b: Point) => b.x - a.x;
export const getYDelta = (a: Point, b: Point) => b.y - a.y;

export const getPointBetweenX = (a: Point, b: Point, ratio: number) => a.x + getXDelta(a, b) * ratio;
export const getPointBetweenY = (a: Point, b: Point, ratio: number) => a.y + getYDelta(a, b) * ratio;
export const getPointBetween = (a: Point, b: Point, ratio = 0.5) =>
  getPoint(getPointBetweenX(a, b, ratio), getPointBetweenY(a, b, ratio));

export function getAveragePoint(points: readonly Point[]): Point {
  const mean = (axis: Axis) => points.reduce((sum, point) => sum + point[axis], 0) / (points.length || 1);
  return getPoint(mean('x'), mean('y'));
}

// The values are folded, not spread: a long drawing has more points than a call takes arguments.
const choosePoint = (pick: (...values: number[]) => number, axis: Axis) => (points: readonly Point[]) =>
  points.reduce((chosen, point) => pick(chosen, point[axis]), pick());

export const getLeftBoundary = choosePoint(Math.min, 'x');
export const getRightBoundary = choosePoint(Math.max, 'x');
export const getTopBoundary = choosePoint(Math.min, 'y');
export const getBottomBoundary = choosePoint(Math.max, 'y');

export const getTopLeftBoundaryPoint = (points: readonly Point[]) =>
  getPoint(getLeftBoundary(points), getTopBoundary(points));
export const getBottomRightBoundaryPoint = (points: readonly Point[]) =>
  getPoint(getRightBoundary(points), getBottomBoundary(points));
