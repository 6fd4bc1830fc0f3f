import { clamp } from 'es-toolkit';
import { getDistance, getPoint } from '#common/maths/geometry/point.ts';
import { ZOOM_PROPS } from './zoomConstants.ts';
import type { ZoomController } from './zoomController.ts';
import { clientPointToViewportPoint } from './zoomEventPositionUtils.ts';

/** Two fingers that only scroll change their distance a little, too. */
const PINCH_THRESHOLD_PX = 16;

type Pinch = { startSpan: number; startScale: number; direction?: 'IN' | 'OUT' };

/** A pinch stays on the side of full size on which it began, or to which it first went. */
export function getZoomNextScaleOnTouch({ startSpan, startScale, direction }: Pinch, span: number, minScale: number) {
  const scale = (startScale * span) / startSpan;
  const isEnlarged = startScale === 1 ? direction === 'IN' : startScale > 1;
  return isEnlarged ? clamp(scale, 1, ZOOM_PROPS.MAX_SCALE) : clamp(scale, minScale, 1);
}

function readFingers({ touches }: TouchEvent) {
  const [a, b, ...others] = Array.from(touches, ({ clientX, clientY }) => getPoint(clientX, clientY));
  if (!a || !b || others.length > 0) return undefined;
  return { span: Math.max(1, getDistance(a, b)), middle: getPoint((a.x + b.x) / 2, (a.y + b.y) / 2) };
}

export function listenForTouchZoom(controller: ZoomController, onPinchStart: () => void, signal: AbortSignal) {
  const { viewport } = controller;
  let pinch: Pinch | undefined;

  function handleFingerChange(event: TouchEvent) {
    if (pinch?.direction) controller.finish();
    const fingers = readFingers(event);
    pinch = fingers && { startSpan: fingers.span, startScale: controller.getZoom().scale };
  }

  function handleMove(event: TouchEvent) {
    const fingers = readFingers(event);
    if (!pinch || !fingers) return;
    if (!pinch.direction) {
      if (Math.abs(fingers.span - pinch.startSpan) < PINCH_THRESHOLD_PX) return;
      pinch.direction = fingers.span > pinch.startSpan ? 'IN' : 'OUT';
      onPinchStart();
    }
    if (event.cancelable) event.preventDefault();
    const scale = getZoomNextScaleOnTouch(pinch, fingers.span, controller.getMinScale());
    controller.zoomTowards(scale, clientPointToViewportPoint(viewport, fingers.middle));
  }

  for (const type of ['touchstart', 'touchend', 'touchcancel'] as const) {
    viewport.addEventListener(type, handleFingerChange, { passive: true, signal });
  }
  viewport.addEventListener('touchmove', handleMove, { passive: false, signal });
}
