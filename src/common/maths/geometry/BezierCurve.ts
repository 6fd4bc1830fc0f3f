import { clamp } from '../clamp.ts';
import { lerp } from '../lerp.ts';
import type { LineSegment, Point } from './geometryTypes.ts';
import { Vector } from './Vector.ts';

type CurvePoints = [start: Point, end: Point] | [start: Point, control: Point, end: Point];

/** The tolerance keeps rounding from losing a crossing that lies exactly on a corner or an end. */
const TOLERANCE = 1e-9;

const isInUnitRange = (value: number) => value >= -TOLERANCE && value <= 1 + TOLERANCE;

const mix = (a: Point, b: Point, t: number): Point => ({ x: lerp(t, b.x, a.x), y: lerp(t, b.y, a.y) });

/** The roots of at² + bt + c, in the form that stays exact when the curve is almost straight. */
function solveQuadratic(a: number, b: number, c: number) {
  const discriminant = b * b - 4 * a * c;
  if (discriminant < 0) return [];
  const q = -(b + (b < 0 ? -1 : 1) * Math.sqrt(discriminant)) / 2;
  return [...new Set([q / a, c / q])].filter(Number.isFinite);
}

/** A straight or quadratic curve, with a parameter that runs from 0 at its start to 1 at its end. */
export class BezierCurve {
  readonly points: CurvePoints;

  constructor(...points: CurvePoints) {
    this.points = points;
  }

  getPointAt(t: number): Point {
    return this.#blend(t, t);
  }

  getSection(t1: number, t2: number) {
    const [start, end] = [this.getPointAt(t1), this.getPointAt(t2)];
    return this.points.length === 2 ? new BezierCurve(start, end) : new BezierCurve(start, this.#blend(t1, t2), end);
  }

  /** The parameters at which the curve meets the segment, rising. Running along the segment is no crossing. */
  getCrossings({ start, end }: LineSegment): number[] {
    const direction = Vector.lineVector(start, end);
    const normal = direction.clone().perpendicular();
    const distanceOf = (point: Point) => normal.dot(Vector.lineVector(start, point));

    const [first, second, third] = this.points;
    const [d0, d1] = [distanceOf(first), distanceOf(second)];
    const roots = third ? solveQuadratic(d0 - 2 * d1 + distanceOf(third), 2 * (d1 - d0), d0) : [d0 / (d0 - d1)];

    return roots
      .filter(isInUnitRange)
      .filter((t) => isInUnitRange(direction.projectedRatio(Vector.lineVector(start, this.getPointAt(t)))))
      .map((t) => clamp(0, 1, t))
      .sort((a, b) => a - b);
  }

  /** For equal parameters a point of the curve, for different ones the control point of the section between them. */
  #blend(t1: number, t2: number) {
    const [first, second, third] = this.points;
    return third ? mix(mix(first, second, t1), mix(second, third, t1), t2) : mix(first, second, t1);
  }
}
