import { round } from '#common/maths/geometry/point.ts';
import { deepEqual } from '#common/utils/equality.ts';
import { withAnalytics } from '../../analytics/analyticsGateway.ts';
import { selectMinimumZoomScale } from '../../nativeBridges/crashRecovery/crashRecoveryReducer.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { setCanvasZoomTargetScale } from '../store/canvasActions.ts';
import {
  getCanvasElementsBoundingRectThunk,
  getZoomToFitContentRectThunk,
} from '../store/canvasBoundingRectActions.ts';
import { isScaledSelector } from '../store/canvasScaleSelector.ts';
import { ZOOM_MODES } from './zoomConstants.ts';
import type { ZoomController } from './zoomController.ts';
import { zoomControllerSingleton } from './zoomControllerSingleton.ts';
import { getCentredPicture, type Picture } from './zoomPicture.ts';
import { decrementZoomScale, incrementZoomScale } from './zoomStepUtils.ts';
import { getTargetZoomToFitScale, getZoomToFitScale } from './zoomToFitUtils.ts';

const requestScale =
  (getNext: (scale: number, minScale: number) => number): AppThunk =>
  (dispatch, getState) => {
    const controller = zoomControllerSingleton.current;
    if (!controller || isScaledSelector(getState())) return;
    const scale = controller.getTargetScale();
    const next = getNext(scale, controller.getMinScale());
    if (next !== scale) dispatch(setCanvasZoomTargetScale(next));
  };

export const zoomIn = () => requestScale(incrementZoomScale);
export const zoomOut = () => requestScale(decrementZoomScale);
export const zoomReset = () => requestScale(() => 1);

const lastFits = new WeakMap<ZoomController, { from: Picture; to: Picture }>();

/** Fits the board into the view, or returns to full size: to the very place, if the fitted view was left alone. */
export const zoomToFit = (): AppThunk => (dispatch, getState) => {
  const controller = zoomControllerSingleton.current;
  if (!controller || isScaledSelector(getState())) return;
  controller.finish();

  const from = controller.getPicture();
  const size = controller.getSize();
  const elementsRect = dispatch(getCanvasElementsBoundingRectThunk(controller.viewport));
  const contentRect = dispatch(getZoomToFitContentRectThunk(controller.viewport, elementsRect));
  const limit = selectMinimumZoomScale(getState());
  const fit = elementsRect.width ? Math.max(limit, getZoomToFitScale(contentRect, size)) : 1;
  const scale = getTargetZoomToFitScale(from.scale, fit);
  const lastFit = lastFits.get(controller);
  withAnalytics(({ events }) => events.sendAmplitudeZoomToFitEvent(scale));

  if (scale !== 1) {
    const to = { scale, corner: round(getCentredPicture(elementsRect, scale, size).corner) };
    lastFits.set(controller, { from, to });
    controller.glideTo(to, ZOOM_MODES.ZOOM_TO_FIT);
  } else if (lastFit?.from.scale === 1 && deepEqual(lastFit.to, from)) controller.glideTo(lastFit.from);
  else controller.glideToScale(1);
};
