import type { Point } from '#common/maths/geometry/geometryTypes.ts';

export const ZOOM_PROPS = {
  MIN_SCALE: 0.1,
  /** However little a board holds, it can be zoomed out this far. */
  MIN_SCALE_MAX: 0.8,
  MAX_SCALE: 3,
  /** The relative change of scale for one unit of wheel delta. */
  SCALE_SPEED_FACTOR: 0.0025,
  /** The share of the remaining way that one frame covers. */
  INTERPOLATION_FACTOR: 0.25,
  /** The most that one frame changes the scale, as factors. */
  SCALE_OUT_DELTA_LIMIT: 0.8,
  SCALE_IN_DELTA_LIMIT: 1.2,
} as const;

/** Neither a zoom to fit nor the overview enlarges a small board further. */
export const MAXIMUM_SCALING_FACTOR = 1.3;

export const ZOOM_MODES = { ZOOM_TO_FIT: 'zoom-to-fit' } as const;
export type ZoomMode = (typeof ZOOM_MODES)[keyof typeof ZOOM_MODES];

/** A point of the canvas document lies at point × scale + translation in the scroll area. */
export type Zoom = { scale: number; translation: Point };

export const NO_TRANSLATION: Point = { x: 0, y: 0 };
export const NO_ZOOM: Zoom = { scale: 1, translation: NO_TRANSLATION };
