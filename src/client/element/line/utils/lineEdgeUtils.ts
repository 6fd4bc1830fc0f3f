import type { LineEdgeName } from '#common/lines/lineConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { roundDecimal } from '#common/maths/roundToStep.ts';

export const getOtherEdge = (edge: LineEdgeName): LineEdgeName => (edge === 'start' ? 'end' : 'start');

// Points are rounded by their decimal value: as a binary number, 1.005 lies just under the half.
export const roundToHundredths = ({ x, y }: Point) => getPoint(roundDecimal(x, 2), roundDecimal(y, 2));

/** Turns pixels into grid units. */
export const toStoredPoint = ({ x, y }: Point, gridSize: number) =>
  roundToHundredths(getPoint(x / gridSize, y / gridSize));
