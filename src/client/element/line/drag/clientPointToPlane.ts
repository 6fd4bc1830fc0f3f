import { getCanvasZoom } from '#client/canvas/store/canvasZoomSelector.ts';
import { clientPointToCanvasPoint } from '#client/canvas/utils/canvasCoordinates.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { translate } from '#common/maths/geometry/point.ts';
import { getCurrentBoardCanvasOriginPx } from '../../selectors/currentBoardSelector.ts';

/** Turns a point of the window into one on the board's plane, in pixels at zoom 1. */
export const clientPointToPlane = (state: RootState, viewport: HTMLElement, point: Point) =>
  translate(getCurrentBoardCanvasOriginPx(state), clientPointToCanvasPoint(viewport, point, getCanvasZoom(state)));
