import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, scale } from '#common/maths/geometry/point.ts';
import { measurementsRegistry } from '../../components/measurementsStore/measurementsRegistry.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { makeRoomForScroll } from '../store/canvasSizeActions.ts';

/** Scrolls the unzoomed canvas until the board's zero point stands at the given point of the viewport. */
export const scrollPlaneTo =
  (place: Point): AppThunk =>
  (dispatch, getState) => {
    const viewport = measurementsRegistry.getCanvasViewportDomElement();
    if (!viewport) return;
    const scroll = difference(place, scale(-getGridSize(getState()), getCurrentBoardCanvasOrigin(getState())));
    dispatch(makeRoomForScroll(scroll, { width: viewport.clientWidth, height: viewport.clientHeight }));
    // The scroll waits a frame, because the browser allows it only once the canvas has grown.
    requestAnimationFrame(() => viewport.scrollTo(scroll.x, scroll.y));
  };
