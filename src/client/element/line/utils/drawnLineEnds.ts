import type { LineEdgeName } from '#common/lines/lineConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import type { LinePointsOfInterest } from './lineGeometry.ts';

type DrawnLineEnds = Record<LineEdgeName, Point> & Pick<LinePointsOfInterest, 'getFreedControl'>;

/** The visible ends of the lines on the page by id, in grid units from each line's position, as they lie at rest. */
export const drawnLineEnds = new Map<string, DrawnLineEnds>();
