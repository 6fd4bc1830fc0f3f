import type { Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { roundUp } from '#common/maths/geometry/point.ts';
import { getBottom, getRight } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { getMinimumCanvasDocumentSize } from '../utils/canvasSizeUtils.ts';
import { ZOOM_MODES, type Zoom, type ZoomMode } from './zoomConstants.ts';
import { getZoomContentRect } from './zoomScaleUtils.ts';

/** A scroll area that reaches to the far edges of the content as the zoom shows it. */
export const getScrollAreaSizeForZoom = (content: Size | Rect, { scale, translation }: Zoom): Size => ({
  width: Math.max(0, getRight(content) * scale + translation.x),
  height: Math.max(0, getBottom(content) * scale + translation.y),
});

type ScrollAreaInputs = {
  canvasSize: Size;
  elementsRect: Rect;
  zoom: Zoom;
  zoomMode: ZoomMode | null;
  savedScrollAreaSize: Size | null;
};

export function calculateRenderedScrollAreaSize(inputs: ScrollAreaInputs): Size {
  const { canvasSize, elementsRect, zoom, zoomMode, savedScrollAreaSize } = inputs;
  if (zoomMode === ZOOM_MODES.ZOOM_TO_FIT && savedScrollAreaSize) return savedScrollAreaSize;

  const content = zoom.scale < 1 ? getZoomContentRect(elementsRect, canvasSize) : canvasSize;
  return roundUp(getMinimumCanvasDocumentSize(getScrollAreaSizeForZoom(content, zoom), savedScrollAreaSize));
}
