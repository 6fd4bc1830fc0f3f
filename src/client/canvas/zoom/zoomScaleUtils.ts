import type { Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { addPadding } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getMinimumCanvasDocumentSize } from '../utils/canvasSizeUtils.ts';

const MAX_ZOOM_MARGIN_PX = 300;

/** As much space behind the content as there is before it, up to a limit. */
export const addZoomMarginsToCanvasElementsBoundingRect = (rect: Rect) =>
  addPadding(Math.min(rect.x, MAX_ZOOM_MARGIN_PX), Math.min(rect.y, MAX_ZOOM_MARGIN_PX), rect);

/** The rectangle of the canvas document that stands for the content when the zoom works out its limits. */
export function getZoomContentRect(elementsRect: Rect, canvasSize: Size, viewport?: Size): Rect {
  if (!elementsRect.width || !elementsRect.height) {
    const { width, height } = viewport ?? canvasSize;
    return asRect({ width, height });
  }

  const content = addZoomMarginsToCanvasElementsBoundingRect(elementsRect);
  const { width, height } = getMinimumCanvasDocumentSize(content, viewport);
  return asRect({ x: content.x, y: content.y, width, height });
}
