import { BezierCurve } from './BezierCurve.ts';
import type { LineSegment, Point, Shape } from './geometryTypes.ts';
import { getSides, type Sides } from './rect/rectLineUtils.ts';

/** `controlPoint` is a point that the curve passes through; without one the curve is straight. */
type CurveThrough = { start: Point; controlPoint?: Point | null; end: Point };

type CurveCrossing = Point & { t: number };

/** Where on its curve a line's stored control point lies. */
export const DEFAULT_BEZIER_T = 0.5;

/** The nudge gives a curve a direction even when its ends coincide, and keeps it from running exactly along an edge. */
const END_NUDGE = 0.01;

const nudge = ({ x, y }: Point): Point => ({ x: x + END_NUDGE, y: y + END_NUDGE });

export const quadraticControlPointFormula =
  (axis: keyof Point) => (start: Point, end: Point, pointOnCurve: Point, t: number) =>
    (pointOnCurve[axis] - (1 - t) ** 2 * start[axis] - t ** 2 * end[axis]) / (2 * t * (1 - t));

export const quadraticControlPointFormulaX = quadraticControlPointFormula('x');
export const quadraticControlPointFormulaY = quadraticControlPointFormula('y');

export const calculateQuadraticControlPoint = (
  start: Point,
  end: Point,
  pointOnCurve: Point,
  t = DEFAULT_BEZIER_T,
) => ({
  x: quadraticControlPointFormulaX(start, end, pointOnCurve, t),
  y: quadraticControlPointFormulaY(start, end, pointOnCurve, t),
});

/** Makes a curve from a Bézier control point, as a drawn path has it. */
export const getBezierObject = (start: Point, controlPoint: Point, end: Point) =>
  new BezierCurve(start, controlPoint, nudge(end));

/** Makes a curve from a point that it passes through at `t`, as a line stores it. */
export const getBezierFromPoints = (
  start: Point,
  controlPoint: Point | null | undefined,
  end: Point,
  t = DEFAULT_BEZIER_T,
) =>
  controlPoint
    ? getBezierObject(start, calculateQuadraticControlPoint(start, nudge(end), controlPoint, t), end)
    : new BezierCurve(start, nudge(end));

export const getBezierPoint = ({ start, controlPoint, end, t }: CurveThrough & { t: number }) =>
  getBezierFromPoints(start, controlPoint, end).getPointAt(t);

export const getBezierSection = ({
  start,
  controlPoint,
  end,
  controlT,
  t1 = 0,
  t2 = 1,
}: CurveThrough & { controlT?: number; t1?: number; t2?: number }) =>
  getBezierFromPoints(start, controlPoint, end, controlT).getSection(t1, t2);

export const findBezierCurveLineIntersection = (segment: LineSegment, curve: BezierCurve, first = false) =>
  curve.getCrossings(segment).at(first ? 0 : -1);

/** A curve that merely starts on a side does not cross it. */
export function rectCurvedBezierIntersection(
  sides: Sides,
  curve: BezierCurve,
  first = false,
): CurveCrossing | undefined {
  const crossings = Object.values(sides).flatMap((side) => findBezierCurveLineIntersection(side, curve, first) || []);
  if (crossings.length === 0) return undefined;

  const t = first ? Math.min(...crossings) : Math.max(...crossings);
  return { ...curve.getPointAt(t), t };
}

export const getBezierIntersection = (rect: Shape, curve: BezierCurve | null | undefined, first = false) =>
  curve ? rectCurvedBezierIntersection(getSides(rect), curve, first) : null;

export const rectBezierIntersection = (
  rect: Shape,
  { sourcePoint, controlPoint, targetPoint }: { sourcePoint: Point; controlPoint?: Point | null; targetPoint: Point },
) => rectCurvedBezierIntersection(getSides(rect), getBezierFromPoints(sourcePoint, controlPoint, targetPoint));
