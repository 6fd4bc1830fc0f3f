import type { Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { addPadding } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getCanvasContentRect, getElementsBoundingRect } from '../layout/canvasElementRects.ts';
import { getViewportSize } from '../utils/canvasCoordinates.ts';
import type { Zoom } from '../zoom/zoomConstants.ts';
import { getZoomContentRect } from '../zoom/zoomScaleUtils.ts';
import { getCanvasSizePojo } from './canvasSizeSelector.ts';
import { getCanvasZoom } from './canvasZoomSelector.ts';

const SMALL_CONTENT_MARGIN_PX = 40;

/** The rectangle that limits the zoom. A gesture asks for it again and again. */
export const getCanvasZoomContentRectThunk =
  (viewport?: Size): AppThunk<Rect> =>
  (_dispatch, getState) =>
    getZoomContentRect(getCanvasContentRect(getState()), getCanvasSizePojo(getState()), viewport);

/** The box around all that is drawn; without size on an empty canvas. During a gesture it takes the live zoom. */
export const getCanvasElementsBoundingRectThunk =
  (viewport: HTMLElement, liveZoom?: Zoom): AppThunk<Rect> =>
  (_dispatch, getState) =>
    getElementsBoundingRect(getState(), viewport, liveZoom ?? getCanvasZoom(getState()));

/** What a zoom to fit brings into view. Whoever has measured the elements already passes their rectangle. */
export const getZoomToFitContentRectThunk =
  (viewport: HTMLElement, elementsRect?: Rect): AppThunk<Rect> =>
  (dispatch) => {
    const rect = elementsRect ?? dispatch(getCanvasElementsBoundingRectThunk(viewport));
    const size = getViewportSize(viewport);
    return rect.width < size.width && rect.height < size.height
      ? addPadding(SMALL_CONTENT_MARGIN_PX, SMALL_CONTENT_MARGIN_PX, rect)
      : getZoomContentRect(rect, size, size);
  };
