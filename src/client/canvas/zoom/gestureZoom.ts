import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import type { ZoomController } from './zoomController.ts';
import { clientPointToViewportPoint } from './zoomEventPositionUtils.ts';
import { getZoomNextScaleOnTouch, type Pinch, ZOOM_DIRECTIONS } from './zoomTouchUtils.ts';

/** `scale` is the distance of the fingers, as a multiple of that at the start. */
type GestureEvent = MouseEvent & { scale: number };

/** Resting fingers change their distance by less than this share. */
const SLIP = 0.01;

function getDirection(span: number) {
  if (span === 1) return ZOOM_DIRECTIONS.UNKNOWN;
  return span > 1 ? ZOOM_DIRECTIONS.IN : ZOOM_DIRECTIONS.OUT;
}

/** Safari has events of its own for a pinch on a trackpad, where other browsers send wheel events. */
export function listenForGestureZoom(controller: ZoomController, signal: AbortSignal) {
  const { viewport } = controller;
  let pinch: Pinch | undefined;

  function handleStart() {
    controller.finish();
    pinch = { startSpan: 1, startScale: controller.getZoom().scale, direction: ZOOM_DIRECTIONS.UNKNOWN };
  }

  function handleChange(event: Event) {
    const { scale } = event as GestureEvent;
    if (!pinch) return;
    const span = Math.abs(scale - 1) < SLIP ? 1 : scale;
    if (pinch.direction === ZOOM_DIRECTIONS.UNKNOWN) pinch.direction = getDirection(span);
    const point = clientPointToViewportPoint(viewport, getClientPoint(event as GestureEvent));
    controller.zoomTowards(getZoomNextScaleOnTouch(pinch, span, controller.getMinScale()), point);
  }

  viewport.addEventListener('gesturestart', handleStart, { signal });
  viewport.addEventListener('gesturechange', handleChange, { signal });
  // Beside the board, too, the page itself does not grow.
  for (const type of ['gesturestart', 'gesturechange'])
    window.addEventListener(type, (event) => event.preventDefault(), { signal });
}
