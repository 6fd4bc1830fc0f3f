import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, getPoint, translate } from '#common/maths/geometry/point.ts';
import { Vector } from '#common/maths/geometry/Vector.ts';
import { roundToStep } from '#common/maths/roundToStep.ts';

const SNAP_ANGLE = 45;

type Ends = { staticPoint: Point; flexiblePoint: Point };

const getClosestSnappedAngle = ({ x, y }: Point) => roundToStep(new Vector(x, y).angleDeg(), SNAP_ANGLE);

const matchHorizontal = ({ x }: Point) => getPoint(x, 0);
const matchVertical = ({ y }: Point) => getPoint(0, y);

function matchDiagonal({ x, y }: Point) {
  const reach = Math.max(Math.abs(x), Math.abs(y));
  return getPoint(Math.sign(x) * reach, Math.sign(y) * reach);
}

function getSnapAngleRule(angle: number) {
  if (angle % 180 === 0) return matchHorizontal;
  return angle % 90 === 0 ? matchVertical : matchDiagonal;
}

/** The flexible point, moved onto the nearest of the eight directions around the static one. */
export function getEndpointSnappedToAngle({ staticPoint, flexiblePoint }: Ends) {
  const vector = difference(staticPoint, flexiblePoint);
  return translate(staticPoint, getSnapAngleRule(getClosestSnappedAngle(vector))(vector));
}

/** Straightens a long line that misses the level or the upright by less than a grid unit. */
export function snapIfCloseToRightAngle({ staticPoint, flexiblePoint, gridSize }: Ends & { gridSize: number }): Point {
  const { x, y } = difference(staticPoint, flexiblePoint);
  const isSlight = (rise: number, run: number) =>
    Math.abs(rise) < gridSize && Math.abs(rise / run) < 1 / (3 * gridSize);

  if (isSlight(y, x)) return getPoint(flexiblePoint.x, staticPoint.y);
  return isSlight(x, y) ? getPoint(staticPoint.x, flexiblePoint.y) : flexiblePoint;
}
