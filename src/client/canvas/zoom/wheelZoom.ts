import { debounce } from 'es-toolkit';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { hasCommandModifier, isControlKeyCommand } from '../../utils/keyboard/keyboardUtility.ts';
import { createInertiaScrollDetector } from './inertiaScrollDetector.ts';
import type { ZoomController } from './zoomController.ts';
import { clientPointToViewportPoint } from './zoomEventPositionUtils.ts';
import { getDesiredScaleFromScroll } from './zoomScaleUtils.ts';

const WHEEL_MODES = { SCROLL: 'scroll', ZOOM: 'zoom' } as const;

const GESTURE_END_MS = 400;
/** A gesture that leaves full size by less than this was a slip of the fingers. */
const ACCIDENTAL_SCALE_CHANGE = 0.01;

/** A pinch on a trackpad arrives as wheel events with the control key held. */
export function listenForWheelZoom(controller: ZoomController, signal: AbortSignal) {
  const { viewport } = controller;
  const inertiaScrollDetector = createInertiaScrollDetector();
  let currentWheelMode: (typeof WHEEL_MODES)[keyof typeof WHEEL_MODES] = WHEEL_MODES.SCROLL;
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

    // The last position is kept, because some drivers send their momentum without one.
    if (clientX || clientY) scaleEventPosition = clientPointToViewportPoint(viewport, getPoint(clientX, clientY));
    initialZoomScale ??= currentScale;
    controller.zoomTowards(desired, scaleEventPosition);
    debouncedCorrectAccidentalZoom();
  }

  function onWheelScroll() {
    // A zoom is committed before a scroll, which needs the range of the new scale.
    if (currentWheelMode === WHEEL_MODES.ZOOM) controller.finish();
    currentWheelMode = WHEEL_MODES.SCROLL;
    scaleEventPosition = undefined;
  }

  function onWheel(event: WheelEvent) {
    inertiaScrollDetector.addWheelEvent(event);
    if (!hasCommandModifier(event) && !isControlKeyCommand(event)) return onWheelScroll();

    event.preventDefault();
    const isInertial = inertiaScrollDetector.isInertiaScroll();
    if (controller.isZoomingToFit() || event.deltaY === 0) return;
    // The momentum of a scroll never turns into a zoom.
    if (isInertial && currentWheelMode !== WHEEL_MODES.ZOOM) return;
    currentWheelMode = WHEEL_MODES.ZOOM;
    zoomBy(event, !isInertial);
  }

  function preventPageZoom(event: WheelEvent) {
    if (event.ctrlKey) event.preventDefault();
  }

  viewport.addEventListener('wheel', onWheel, { passive: false, signal });
  window.addEventListener('wheel', preventPageZoom, { passive: false, signal });
}
