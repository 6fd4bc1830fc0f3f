import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import type { PoiType } from '../pointsOfInterest.ts';

/** A point of interest with its place in the view's scroll area. `targetPoint` stands for a whole group. */
export type Pointer = {
  id: string;
  poiType: PoiType;
  data: { count: number };
  /** A group has none. */
  elementId?: string;
  targetRect: Rect;
  targetPoint?: Point;
};
