import type { LineEdgeName } from '#common/lines/lineConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';

/** The visible ends of the lines on the page by id, in grid units from each line's position, as they lie at rest. */
export const drawnLineEnds = new Map<string, Record<LineEdgeName, Point>>();
