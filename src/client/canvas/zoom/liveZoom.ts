import { difference, round, translate } from '#common/maths/geometry/point.ts';
import { withAnalytics } from '../../analytics/analyticsGateway.ts';
import type { AppStore } from '../../store/createAppStore.ts';
import type { CanvasNodes } from '../canvasNodes.ts';
import { getCanvasContentRect } from '../layout/canvasElementRects.ts';
import { setCanvasZoomTransformation } from '../store/canvasActions.ts';
import { getCanvasSizePojo } from '../store/canvasSizeSelector.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { getScroll, getViewportSize } from '../utils/canvasCoordinates.ts';
import type { Zoom, ZoomMode } from './zoomConstants.ts';
import type { Picture } from './zoomPicture.ts';
import { getZoomCanvasProperties } from './zoomScrollAreaSizeUtils.ts';
import { zoomState } from './zoomStateSingleton.ts';
import { renderScrollAndTransformation, renderTransformationMatrixCSS } from './zoomTransformationRenderUtils.ts';

/** The zoom that the page shows. A gesture writes only the transform; the store hears of it once, at the commit. */
export function createLiveZoom(store: AppStore, nodes: CanvasNodes) {
  const { viewport, canvasDocument } = nodes;
  let uncommitted: Zoom | undefined;

  const getZoom = () => uncommitted ?? getCanvasZoom(store.getState());

  function getPicture(): Picture {
    const { scale, translation } = getZoom();
    return { scale, corner: difference(getScroll(viewport), translation) };
  }

  function show({ scale, corner }: Picture) {
    uncommitted = { scale, translation: translate(getScroll(viewport), corner) };
    zoomState.setIsZooming(true);
    zoomState.setZoomValue(scale);
    // The transform is written after the subscribers have read the page, which would otherwise force a layout.
    renderTransformationMatrixCSS(canvasDocument, uncommitted);
  }

  /** Page and store change in one go, so that nobody sees the new zoom with the old scroll. */
  function commitZoom(mode: ZoomMode | null) {
    if (!uncommitted) return;
    const state = store.getState();
    const { scale, corner } = getPicture();
    const content = { canvasSize: getCanvasSizePojo(state), canvasElementsBoundingRect: getCanvasContentRect(state) };
    // The corner lies on whole pixels, where text is sharp.
    const properties = getZoomCanvasProperties({ scale, corner: round(corner) }, getViewportSize(viewport), content);

    renderScrollAndTransformation(nodes, properties);
    uncommitted = undefined;
    store.dispatch(
      setCanvasZoomTransformation({ ...properties.zoom, scrollAreaSize: properties.scrollAreaSize, mode }),
    );
    zoomState.setIsZooming(false);
    withAnalytics(({ events }) => events.sendAmplitudeZoomEvent(getCanvasZoom(state).scale, scale));
  }

  function discard() {
    if (!uncommitted) return;
    uncommitted = undefined;
    zoomState.setIsZooming(false);
  }

  return { getZoom, getPicture, show, commitZoom, discard };
}
