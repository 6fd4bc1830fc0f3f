import { debounce } from 'es-toolkit';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { hasCommandModifier, hasControlModifier } from '../../utils/keyboard/keyboardUtility.ts';
import { createInertiaScrollDetector } from './inertiaScrollDetector.ts';
import type { ZoomController } from './zoomController.ts';
import { clientPointToViewportPoint } from './zoomEventPositionUtils.ts';
import { getDesiredScaleFromScroll } from './zoomScaleUtils.ts';

const GESTURE_END_MS = 400;
/** A gesture that leaves full size by less than this was a slip of the fingers. */
const ACCIDENTAL_SCALE_CHANGE = 0.01;

/** A pinch on a trackpad arrives as wheel events with the control key held. */
export function listenForWheelZoom(controller: ZoomController, signal: AbortSignal) {
  const { viewport } = controller;
  const detector = createInertiaScrollDetector();
  let isZoomGesture = false;
  let initialZoomScale: number | undefined;
  let scaleEventPosition: Point | undefined;

  function correctAccidentalZoom() {
    const change = Math.abs(controller.getTargetScale() - 1);
    if (initialZoomScale === 1 && change > 0 && change < ACCIDENTAL_SCALE_CHANGE)
      controller.zoomTowards(1, scaleEventPosition);
    initialZoomScale = undefined;
  }
  const debouncedCorrectAccidentalZoom = debounce(correctAccidentalZoom, GESTURE_END_MS, { signal });

  function zoomBy({ deltaY, clientX, clientY }: WheelEvent, isUserDriven: boolean) {
    const scale = controller.getTargetScale();
    const currentScale = controller.getZoom().scale;
    const minScale = controller.getMinScale();
    const desired = getDesiredScaleFromScroll({ deltaY, scale, currentScale, isUserDriven, minScale });
    if (desired === scale) return;

    // Some drivers send their momentum without a position.
    if (clientX || clientY) scaleEventPosition = clientPointToViewportPoint(viewport, getPoint(clientX, clientY));
    initialZoomScale ??= currentScale;
    controller.zoomTowards(desired, scaleEventPosition);
    debouncedCorrectAccidentalZoom();
  }

  function handleWheel(event: WheelEvent) {
    detector.addWheelEvent(event);
    if (!hasCommandModifier(event) && !hasControlModifier(event)) {
      // The scroll needs the range of the new scale.
      if (isZoomGesture) controller.finish();
      isZoomGesture = false;
      scaleEventPosition = undefined;
      return;
    }

    event.preventDefault();
    const isInertial = detector.isInertiaScroll();
    // The momentum of a scroll never turns into a zoom.
    if (controller.isZoomingToFit() || (isInertial && !isZoomGesture) || event.deltaY === 0) return;
    isZoomGesture = true;
    zoomBy(event, !isInertial);
  }

  function preventPageZoom(event: WheelEvent) {
    if (event.ctrlKey) event.preventDefault();
  }

  viewport.addEventListener('wheel', handleWheel, { passive: false, signal });
  window.addEventListener('wheel', preventPageZoom, { passive: false, signal });
}
