import { clamp } from 'es-toolkit';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { MAXIMUM_SCALING_FACTOR, ZOOM_PROPS } from './zoomConstants.ts';
import { getMinimumRatio } from './zoomScaleUtils.ts';

const FITTED_TOLERANCE = 0.01;

export function getZoomToFitScale(content: Size, viewport: Size) {
  const ratio = getMinimumRatio(viewport, content);
  return ratio > 1
    ? Math.min(ratio, MAXIMUM_SCALING_FACTOR)
    : clamp(ratio, ZOOM_PROPS.MIN_SCALE, ZOOM_PROPS.MIN_SCALE_MAX);
}

/** The fit, or full size for a view that is fitted already, or is further from full size than the fit. */
export function getTargetZoomToFitScale(current: number, fit: number) {
  const isBeyondFit = (current < fit && fit < 1) || (current > fit && fit > 1);
  return isBeyondFit || Math.abs(current - fit) < FITTED_TOLERANCE ? 1 : fit;
}

const getCubic = (first: number, second: number, t: number) =>
  3 * (1 - t) ** 2 * t * first + 3 * (1 - t) * t ** 2 * second + t ** 3;

/** The easing that CSS writes as cubic-bezier(0.645, 0.045, 0.355, 1). */
export function zoomToFitBezierFunc(progress: number) {
  let t = 0.5;
  for (let step = 0.25; step > 1e-7; step /= 2) t += getCubic(0.645, 0.355, t) < progress ? step : -step;
  return getCubic(0.045, 1, t);
}
