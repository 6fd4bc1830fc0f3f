import { clamp } from 'es-toolkit';
import type { Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { addPadding } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getMinimumCanvasDocumentSize } from '../utils/canvasSizeUtils.ts';
import { ZOOM_PROPS } from './zoomConstants.ts';

const { MIN_SCALE, MIN_SCALE_MAX, MAX_SCALE, SCALE_SPEED_FACTOR } = ZOOM_PROPS;
const MAX_ZOOM_MARGIN_PX = 300;

/** Adds as much space behind the content as there is before it, up to a limit. */
const addZoomMarginsToCanvasElementsBoundingRect = (rect: Rect) =>
  addPadding(Math.min(rect.x, MAX_ZOOM_MARGIN_PX), Math.min(rect.y, MAX_ZOOM_MARGIN_PX), rect);

/** The rectangle of the canvas document that stands for the content when the zoom works out its limits. */
export function getZoomContentRect(canvasElementsBoundingRect: Rect, canvasSize: Size, viewport?: Size): Rect {
  if (!canvasElementsBoundingRect.width || !canvasElementsBoundingRect.height) {
    const { width, height } = viewport ?? canvasSize;
    return asRect({ width, height });
  }

  const content = addZoomMarginsToCanvasElementsBoundingRect(canvasElementsBoundingRect);
  const { width, height } = getMinimumCanvasDocumentSize(content, viewport);
  return asRect({ x: content.x, y: content.y, width, height });
}

export const getMinimumRatio = (viewport: Size, content: Size) =>
  Math.min(viewport.height / content.height, viewport.width / content.width);

/** The scale at which the whole content fits, within limits. */
export function getMinScale(viewport: Size, content: Size) {
  if (!viewport.width || !viewport.height || !content.width || !content.height) return MIN_SCALE;
  return clamp(getMinimumRatio(viewport, content), MIN_SCALE, MIN_SCALE_MAX);
}

type WheelZoom = {
  deltaY: number;
  /** What has been asked for so far; the current scale may still be on its way there. */
  scale: number;
  currentScale: number;
  isUserDriven: boolean;
  minScale: number;
};

// A zoom stops at full size, and only a fresh push leaves it.
const getMaxScaleLimit = (currentScale: number, isUserDriven: boolean) =>
  currentScale > 1 || (currentScale === 1 && isUserDriven) ? MAX_SCALE : 1;

const getMinScaleLimit = (currentScale: number, isUserDriven: boolean, minScale: number) =>
  currentScale < 1 || (currentScale === 1 && isUserDriven) ? minScale : 1;

const hasScaleReachedLimit = (deltaY: number, scale: number, min: number, max: number) =>
  (scale >= max && deltaY <= 0) || (scale <= min && deltaY >= 0);

export function getDesiredScaleFromScroll({ deltaY, scale, currentScale, isUserDriven, minScale }: WheelZoom) {
  const min = getMinScaleLimit(currentScale, isUserDriven, minScale);
  const max = getMaxScaleLimit(currentScale, isUserDriven);
  if (hasScaleReachedLimit(deltaY, scale, min, max)) return scale;
  return clamp(scale * (1 - deltaY * SCALE_SPEED_FACTOR), min, max);
}
