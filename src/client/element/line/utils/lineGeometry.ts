// Points here are pixels at zoom 1, counted from the line's position.

import { maxBy, minBy } from 'es-toolkit';
import { getPointBetween } from '#common/documentOrder/geometry/point.ts';
import type { LineEdgeName } from '#common/lines/lineConstants.ts';
import type { BezierCurve } from '#common/maths/geometry/BezierCurve.ts';
import { getBezierFromPoints, getBezierIntersection } from '#common/maths/geometry/bezierUtil.ts';
import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { addPadding } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { Vector } from '#common/maths/geometry/Vector.ts';

/** The point at which an edge aims, and the rectangles at which it stops short of it. */
export type EdgeAim = { origin: Point; rects: readonly Rect[] };
export type LineAims = { start: EdgeAim; end: EdgeAim };

export type LinePointsOfInterest = {
  /** The visible end at which the line starts. */
  start: Point;
  end: Point;
  /** Where the label and the bending handle sit. */
  controlPoint: Point;
  bezier: BezierCurve;
  /** The hidden stretches between the visible ends and the points at which they aim. */
  ghosts: BezierCurve[];
  /** The stored control value that keeps the curve on its course once these edges end where they are seen to. */
  getFreedControl: (edges: LineEdgeName[]) => Point | undefined;
};

/** The gap between a line and what it joins, in grid units. */
const END_GAP = 0.6;

const getCourse = ({ start, end }: LineAims) => ({
  middle: getPointBetween(start.origin, end.origin),
  along: Vector.lineVector(start.origin, end.origin).normalize(),
});

/** The stored value turns with the line, so a curve keeps its shape wherever its ends go. */
function toControlPoint(control: Point, aims: LineAims, gridSize: number): Point {
  const { middle, along } = getCourse(aims);
  const sideways = along.clone().perpendicular().multiplyScalar(control.y);
  return along.multiplyScalar(control.x).add(sideways).multiplyScalar(gridSize).add(middle).toObject();
}

export function toStoredControl(controlPoint: Point, aims: LineAims, gridSize: number): Point {
  const { middle, along } = getCourse(aims);
  const offset = Vector.lineVector(middle, controlPoint).multiplyScalar(1 / gridSize);
  return getPoint(along.dot(offset), along.perpendicular().dot(offset));
}

/** The parameter at which the curve leaves the rectangles. Of several, such as an icon and its title, it leaves all. */
function getRectsBezierIntersection(rects: readonly Rect[], curve: BezierCurve, isStart: boolean, gap: number) {
  const takesFirst = isStart === (rects.length === 1);
  const hits = rects.flatMap((rect) => getBezierIntersection(addPadding(gap, gap, rect), curve, takesFirst) ?? []);
  return (takesFirst ? minBy : maxBy)(hits, ({ t }) => t)?.t ?? (isStart ? 0 : 1);
}

/**
 * The visible part of a line. Close neighbours leave no room for the gaps, and over overlapping ones all of it shows.
 */
function findVisibleRange({ start, end }: LineAims, curve: BezierCurve, gridSize: number) {
  for (const gap of [END_GAP * gridSize, 0]) {
    const from = getRectsBezierIntersection(start.rects, curve, true, gap);
    const to = getRectsBezierIntersection(end.rects, curve, false, gap);
    if (from < to) return { from, to };
  }
  return { from: 0, to: 1 };
}

export function getLinePoints(aims: LineAims, control: Point | undefined, gridSize: number): LinePointsOfInterest {
  const bend = control && toControlPoint(control, aims, gridSize);
  const curve = getBezierFromPoints(aims.start.origin, bend ?? getCourse(aims).middle, aims.end.origin);
  const { from, to } = findVisibleRange(aims, curve, gridSize);
  const [start, end] = [curve.getPointAt(from), curve.getPointAt(to)];

  return {
    start,
    end,
    controlPoint: bend ?? getPointBetween(start, end),
    bezier: curve.getSection(from, to),
    // The ghosts are worked out on demand: only a selected line shows them.
    get ghosts() {
      return [...(from > 0 ? [curve.getSection(0, from)] : []), ...(to < 1 ? [curve.getSection(to, 1)] : [])];
    },
    getFreedControl(edges) {
      const rest = curve.getSection(edges.includes('start') ? from : 0, edges.includes('end') ? to : 1);
      const getAim = (t: number) => ({ origin: rest.getPointAt(t), rects: [] });
      return bend && toStoredControl(rest.getPointAt(0.5), { start: getAim(0), end: getAim(1) }, gridSize);
    },
  };
}

/** The point that lies the distance beyond an end, in the direction in which the curve arrives there. */
export function getPointBeyond(bezier: BezierCurve, edge: LineEdgeName, distance: number): Point {
  const [inner, end] = edge === 'start' ? [0.01, 0] : [0.99, 1];
  const tip = bezier.getPointAt(end);
  return Vector.lineVector(bezier.getPointAt(inner), tip).toLength(distance).add(tip).toObject();
}

export const getLineSvgPath = ({ points: [start, control, end = control] }: BezierCurve) =>
  `M${start.x} ${start.y} Q ${control.x} ${control.y} ${end.x} ${end.y}`;
