import type { Point, Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { roundUpVals } from '#common/maths/geometry/geometryUtils.ts';
import { getPoint, roundUp, translate } from '#common/maths/geometry/point.ts';
import { getBottom, getRight } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { getMinimumCanvasDocumentSize } from '../utils/canvasSizeUtils.ts';
import { ZOOM_MODES, type Zoom, type ZoomMode } from './zoomConstants.ts';
import type { Picture } from './zoomPicture.ts';
import { getZoomContentRect } from './zoomScaleUtils.ts';

/** A scroll area that reaches to the far edges of the content as the zoom shows it. */
const getScrollAreaSizeForZoom = (content: Size | Rect, { scale, translation }: Zoom): Size => ({
  width: Math.max(0, getRight(content) * scale + translation.x),
  height: Math.max(0, getBottom(content) * scale + translation.y),
});

type ScrollAreaInputs = {
  canvasSize: Size;
  canvasElementsBoundingRect: Rect;
  zoom: Zoom;
  zoomMode: ZoomMode | null;
  savedScrollAreaSize: Size | null;
};

export function calculateRenderedScrollAreaSize(inputs: ScrollAreaInputs): Size {
  const { canvasSize, canvasElementsBoundingRect, zoom, zoomMode, savedScrollAreaSize } = inputs;
  if (zoomMode === ZOOM_MODES.ZOOM_TO_FIT && savedScrollAreaSize) return savedScrollAreaSize;

  const content = zoom.scale < 1 ? getZoomContentRect(canvasElementsBoundingRect, canvasSize) : canvasSize;
  return roundUpVals(getMinimumCanvasDocumentSize(getScrollAreaSizeForZoom(content, zoom), savedScrollAreaSize));
}

/** What the page is given to show a picture. */
export type ZoomCanvasProperties = { zoom: Zoom; canvasScroll: Point; scrollAreaSize: Size };

/** Shows the same picture with as much of it as possible expressed as scroll, and an area that allows that scroll. */
export function getZoomCanvasProperties(
  { scale, corner }: Picture,
  viewport: Size,
  content: Pick<ScrollAreaInputs, 'canvasSize' | 'canvasElementsBoundingRect'>,
): ZoomCanvasProperties {
  const canvasScroll = roundUp(getPoint(Math.max(0, -corner.x), Math.max(0, -corner.y)));
  const zoom: Zoom = { scale, translation: translate(canvasScroll, corner) };
  // An axis that is not scrolled needs no room, and must not get a scroll bar for it.
  const room = {
    width: canvasScroll.x && canvasScroll.x + viewport.width,
    height: canvasScroll.y && canvasScroll.y + viewport.height,
  };
  const scrollAreaSize = calculateRenderedScrollAreaSize({
    ...content,
    zoom,
    zoomMode: null,
    savedScrollAreaSize: room,
  });
  return { zoom, canvasScroll, scrollAreaSize };
}
