import type { Point, Rect } from '../maths/geometry/geometryTypes.ts';
import { getBoundingRect, isOverlapping } from '../maths/geometry/rect/rectComparisonUtils.ts';
import { asRect } from '../maths/geometry/rect/rectPropertyUtils.ts';
import { addPadding } from '../maths/geometry/rect/rectTransformationUtils.ts';
import { roundDecimal } from '../maths/roundToStep.ts';
import type { DrawingPathRecord, DrawingPaths, FreehandPoint } from './drawingModel.ts';
import { flattenLine, toLine } from './lineCurve.ts';
import { getPathStroke, isCentreLine, type OutlinePoint } from './strokeOutline.ts';

/** Strokes less than twice this far apart belong together; in grid units. */
export const GROUP_MARGIN = 2;

export const roundFreehandPoint = ([x, y, pressure]: FreehandPoint): FreehandPoint => [
  roundDecimal(x, 1),
  roundDecimal(y, 1),
  pressure,
];

/** Scales the stroke first, so the offset counts in the new units, and rounds once, at the end. */
export const placePath = (path: DrawingPathRecord, offset: Point, scale = 1): DrawingPathRecord => ({
  ...path,
  size: roundDecimal(path.size * scale, 2),
  points: path.points.map(([x, y, pressure]) =>
    roundFreehandPoint([x * scale + offset.x, y * scale + offset.y, pressure]),
  ),
});

export const movePaths = (offset: Point, paths: DrawingPaths, ids: ReadonlySet<string>): DrawingPaths =>
  paths.map((path) => (ids.has(path.id) ? placePath(path, offset) : path));

function getPointsBoundingRect(points: readonly OutlinePoint[]): Rect {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const [x, y] of points) {
    [left, right] = [Math.min(left, x), Math.max(right, x)];
    [top, bottom] = [Math.min(top, y), Math.max(bottom, y)];
  }
  return asRect(points.length > 0 ? { x: left, y: top, width: right - left, height: bottom - top } : null);
}

/** A line bends towards its points, and seldom reaches them. */
function getInk(path: DrawingPathRecord): OutlinePoint[] {
  if (!isCentreLine(path)) return getPathStroke(path);
  const { x, y } = flattenLine(toLine(path.points), 3);
  return Array.from(x, (value, index) => [value, y[index]]);
}

const boundingRects = new WeakMap<DrawingPathRecord, Rect>();

/** The frame of all that the stroke paints: an upright line is as wide as its pen. */
export function getPathBoundingRect(path: DrawingPathRecord): Rect {
  const padding = isCentreLine(path) && path.points.length > 0 ? path.size / 2 : 0;
  const rect = boundingRects.get(path) ?? addPadding(padding, padding, getPointsBoundingRect(getInk(path)));
  boundingRects.set(path, rect);
  return rect;
}

export const getPathsBoundingRect = (paths: DrawingPaths) => getBoundingRect(paths.map(getPathBoundingRect));

export const withoutEmptyPaths = (paths: DrawingPaths) => paths.filter((path) => getPathBoundingRect(path).width > 0);

/** Strokes that lie near each other, directly or by way of others. Each group keeps the order of drawing. */
export function groupPaths(paths: DrawingPaths, gridSize: number): DrawingPaths[] {
  const margin = GROUP_MARGIN * gridSize;
  const rects = paths.map((path) => addPadding(margin, margin, getPathBoundingRect(path)));
  const waiting = new Set(paths.keys());
  const groups: DrawingPaths[] = [];

  for (const first of waiting) {
    const members = [first];
    waiting.delete(first);
    for (const member of members) {
      for (const other of waiting) {
        if (!isOverlapping(rects[member], rects[other])) continue;
        members.push(other);
        waiting.delete(other);
      }
    }
    groups.push(members.sort((a, b) => a - b).map((index) => paths[index]));
  }
  return groups;
}

/** Clips the segment to the rectangle, one axis after the other, and sees whether any of it is left. */
function crossesRect(from: OutlinePoint, to: OutlinePoint, { left, top, right, bottom }: Rect) {
  let [enter, leave] = [0, 1];
  for (const [axis, low, high] of [
    [0, left, right],
    [1, top, bottom],
  ]) {
    const [start, length] = [from[axis], to[axis] - from[axis]];
    if (length === 0 && (start < low || start > high)) return false;
    if (length === 0) continue;
    const [atLow, atHigh] = [(low - start) / length, (high - start) / length];
    enter = Math.max(enter, Math.min(atLow, atHigh));
    leave = Math.min(leave, Math.max(atLow, atHigh));
  }
  return enter <= leave;
}

/** The strokes whose ink reaches into the rectangle. The empty inside of a loop does not count. */
export const getPathsInRect = (paths: DrawingPaths, rect: Rect) =>
  paths.filter((path) => {
    const reach = addPadding(path.size / 2, path.size / 2, rect);
    if (!isOverlapping(reach, getPathBoundingRect(path))) return false;
    // The ink decides, not the pointer's own way: smoothed ink may lie far from it.
    const points = getInk(path);
    return points.some((point, index) => crossesRect(points[Math.max(index - 1, 0)], point, reach));
  });

/** The strokes within `reach` of a point, the topmost last. */
export const getPathsAtPoint = (paths: DrawingPaths, [x, y]: FreehandPoint, reach: number) =>
  getPathsInRect(paths, asRect({ x: x - reach, y: y - reach, width: 2 * reach, height: 2 * reach }));

/** A quick pointer reports points far apart: what lies between them is met too. */
export function getPathsAlong(paths: DrawingPaths, from: FreehandPoint, to: FreehandPoint, reach: number) {
  const [dx, dy] = [to[0] - from[0], to[1] - from[1]];
  const steps = Math.max(1, Math.ceil(Math.hypot(dx, dy) / reach));
  const getStep = (step: number): FreehandPoint => [from[0] + (dx * step) / steps, from[1] + (dy * step) / steps, 0];
  return new Set(Array.from({ length: steps }, (_, step) => getPathsAtPoint(paths, getStep(step + 1), reach)).flat());
}
