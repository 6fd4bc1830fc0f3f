// Three spaces: the window (client pixels), the canvas document (pixels before the zoom, from the origin)
// and the board's plane (grid units).
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import type { Point, Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { difference, getPoint, reverseScale, translate } from '#common/maths/geometry/point.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { reverseTranslate } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { positionPixelsToGridPoints } from '../../utils/grid/gridUtils.ts';
import { getCanvasZoom } from '../store/canvasZoomSelector.ts';
import type { Zoom } from '../zoom/zoomConstants.ts';
import { CANVAS_VIEWPORT_ID } from './canvasConstants.ts';

export const getScroll = (viewport: HTMLElement) => getPoint(viewport.scrollLeft, viewport.scrollTop);

/** The size with its scroll bars, which come and go with a zoom. */
export const getViewportSize = (viewport: HTMLElement): Size => ({
  width: viewport.offsetWidth,
  height: viewport.offsetHeight,
});

/** Where the top left corner of the canvas document lies in the window. */
const getDocumentCorner = (viewport: HTMLElement, { translation }: Zoom) =>
  translate(translation, difference(getScroll(viewport), viewport.getBoundingClientRect()));

export const clientPointToCanvasPoint = (viewport: HTMLElement, point: Point, zoom: Zoom): Point =>
  reverseScale(zoom.scale, difference(getDocumentCorner(viewport, zoom), point));

export const clientRectToCanvasRect = (viewport: HTMLElement, rect: Rect | DOMRect, zoom: Zoom): Rect =>
  reverseScale(zoom.scale, reverseTranslate(getDocumentCorner(viewport, zoom), rect));

/** The part of the canvas document that the viewport shows, counted from the origin. */
export function getVisibleCanvasWindowRectInGridUnits(viewport: HTMLElement, gridSize: number, zoom: Zoom): Rect {
  const shown = { ...getScroll(viewport), width: viewport.clientWidth, height: viewport.clientHeight };
  return reverseScale(zoom.scale * gridSize, reverseTranslate(zoom.translation, shown));
}

export const getVisibleCanvasWindowRectInGridUnitsThunk = (): AppThunk<Rect> => (_dispatch, getState) => {
  const viewport = document.getElementById(CANVAS_VIEWPORT_ID);
  if (!viewport) return asRect(null);
  return getVisibleCanvasWindowRectInGridUnits(viewport, getGridSize(getState()), getCanvasZoom(getState()));
};

/** The place on the current board that lies under a point of the window; none while no canvas is shown. */
export const getCanvasLocationFromClientPoint =
  (point: Point): AppThunk<ElementLocation | undefined> =>
  (_dispatch, getState) => {
    const state = getState();
    const parentId = getCurrentBoardId(state);
    const viewport = document.getElementById(CANVAS_VIEWPORT_ID);
    if (!viewport || !parentId) return undefined;

    const onDocument = clientPointToCanvasPoint(viewport, point, getCanvasZoom(state));
    const offset = positionPixelsToGridPoints(onDocument, getGridSize(state));
    return { parentId, section: BoardSection.CANVAS, position: translate(getCurrentBoardCanvasOrigin(state), offset) };
  };
