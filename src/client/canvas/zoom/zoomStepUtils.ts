// The steps are those of a camera that moves by equal distances: step i has the scale f / (f - i).
import { clamp } from 'es-toolkit';
import { ZOOM_PROPS } from './zoomConstants.ts';

const { MAX_SCALE } = ZOOM_PROPS;

/** The steps between full size and each end of the range. */
const ZOOM_STEP_COUNT = 4;
const FOCAL_LENGTH_ZOOM_IN = (ZOOM_STEP_COUNT * MAX_SCALE) / (MAX_SCALE - 1);

const getFocalLengthZoomedOut = (minScale: number) => (ZOOM_STEP_COUNT * minScale) / (1 - minScale);

export const asPercentage = (ratio: number) => ratio * 100;
export const asRatio = (percentage: number) => percentage / 100;

/** A scale between two steps counts as the lower one, but for floating-point noise. */
function getCurrentStepIndex(scale: number, focalLength: number) {
  const index = focalLength - focalLength / scale;
  return Math.floor(index + (index > 0 ? 0.01 : 0.001));
}

const getScaleFromIndex = (index: number, focalLength: number) => focalLength / (focalLength - index);

const getNextScale = (scale: number, focalLength: number, step: number, min: number, max: number) =>
  clamp(getScaleFromIndex(getCurrentStepIndex(scale, focalLength) + step, focalLength), min, max);

const stepZoomedOut = (scale: number, step: number, minScale: number) =>
  getNextScale(scale, getFocalLengthZoomedOut(minScale), step, minScale, 1);
const stepZoomedIn = (scale: number, step: number) => getNextScale(scale, FOCAL_LENGTH_ZOOM_IN, step, 1, MAX_SCALE);

export const incrementZoomScale = (scale: number, minScale: number) =>
  scale < 1 ? stepZoomedOut(scale, 1, minScale) : stepZoomedIn(scale, 1);

/** Never zooms in, not even when the board has shrunk since and its minimum has risen. */
export const decrementZoomScale = (scale: number, minScale: number) =>
  scale <= 1 ? Math.min(scale, stepZoomedOut(scale, -1, minScale)) : stepZoomedIn(scale, -1);

const inPercent = (step: typeof incrementZoomScale) => (minPercentage: number) => (percentage: number) =>
  asPercentage(step(asRatio(percentage), asRatio(minPercentage)));

export const incrementZoomScalePercentage = inPercent(incrementZoomScale);
export const decrementZoomScalePercentage = inPercent(decrementZoomScale);
