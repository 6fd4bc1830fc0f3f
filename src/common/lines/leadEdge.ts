import type { LineEdge } from '../elements/elementModel.ts';
import type { Point, Shape } from '../maths/geometry/geometryTypes.ts';
import { setLineLength } from '../maths/geometry/line.ts';
import { asPoint, difference, getDistance, getPoint, round, translate } from '../maths/geometry/point.ts';
import { roundDecimal } from '../maths/roundToStep.ts';
import { type LineEdgeName, MIN_LINE_LENGTH } from './lineConstants.ts';

export const getOtherEdge = (edge: LineEdgeName): LineEdgeName => (edge === 'start' ? 'end' : 'start');

// Points are rounded by their decimal value: as a binary number, 1.005 lies just under the half.
export const roundToHundredths = ({ x, y }: Point) => getPoint(roundDecimal(x, 2), roundDecimal(y, 2));

function keepMinimumLength(led: LineEdge, other: Point): LineEdge {
  if (getDistance(led, other) >= MIN_LINE_LENGTH) return led;
  return { ...led, ...round(setLineLength({ start: other, end: asPoint(led), length: MIN_LINE_LENGTH }).end) };
}

type LedEdge = { edge: LineEdgeName; led: LineEdge; other: LineEdge; position?: Shape };

/** Both edges of a line, one of which has been led elsewhere, counted from a new position at their top left. */
export function leadEdge({ edge, led, other, position }: LedEdge) {
  const otherPoint = asPoint(other);
  const moved = keepMinimumLength(led, otherPoint);
  const corner = getPoint(Math.min(moved.x ?? 0, otherPoint.x), Math.min(moved.y ?? 0, otherPoint.y));
  const rebase = (each: LineEdge) => ({ ...each, ...roundToHundredths(difference(corner, each)) });
  return {
    edges: { [edge]: rebase(moved), [getOtherEdge(edge)]: rebase(other) },
    position: roundToHundredths(translate(corner, position)),
  };
}
