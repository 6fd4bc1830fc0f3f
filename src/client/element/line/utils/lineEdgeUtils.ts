import { roundToHundredths } from '#common/lines/leadEdge.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';

/** Turns pixels into grid units. */
export const toStoredPoint = ({ x, y }: Point, gridSize: number) =>
  roundToHundredths(getPoint(x / gridSize, y / gridSize));
