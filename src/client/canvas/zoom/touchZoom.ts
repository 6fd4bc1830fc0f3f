import { clamp } from 'es-toolkit';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, getDistance, getPoint } from '#common/maths/geometry/point.ts';
import { ZOOM_PROPS } from './zoomConstants.ts';
import type { ZoomController } from './zoomController.ts';
import { clientPointToViewportPoint } from './zoomEventPositionUtils.ts';

/** Two fingers that only move the board change their distance a little, too. */
const PINCH_THRESHOLD_PX = 16;

type Pinch = { startSpan: number; startScale: number; direction?: 'IN' | 'OUT' };
type Fingers = { span: number; middle: Point };

/** A pinch stays on the side of full size on which it began, or to which it first went. */
export function getZoomNextScaleOnTouch({ startSpan, startScale, direction }: Pinch, span: number, minScale: number) {
  const scale = (startScale * span) / startSpan;
  const isEnlarged = startScale === 1 ? direction === 'IN' : startScale > 1;
  return isEnlarged ? clamp(scale, 1, ZOOM_PROPS.MAX_SCALE) : clamp(scale, minScale, 1);
}

function readFingers({ touches }: TouchEvent): Fingers | undefined {
  const [a, b, ...others] = Array.from(touches, ({ clientX, clientY }) => getPoint(clientX, clientY));
  if (!a || !b || others.length > 0) return undefined;
  return { span: Math.max(1, getDistance(a, b)), middle: getPoint((a.x + b.x) / 2, (a.y + b.y) / 2) };
}

/** Two fingers hold the board: it goes where they go, and grows as they part. One finger scrolls it, by the browser. */
export function listenForTouchZoom(controller: ZoomController, onPinchStart: () => void, signal: AbortSignal) {
  const { viewport } = controller;
  let pinch: Pinch | undefined;
  let lastMiddle: Point | undefined;

  function handleFingerChange(event: TouchEvent) {
    if (pinch) controller.finish();
    const fingers = readFingers(event);
    pinch = fingers && { startSpan: fingers.span, startScale: controller.getZoom().scale };
    lastMiddle = fingers?.middle;
  }

  function updateDirection(current: Pinch, span: number) {
    if (current.direction || Math.abs(span - current.startSpan) < PINCH_THRESHOLD_PX) return;
    current.direction = span > current.startSpan ? 'IN' : 'OUT';
    // Counted from here, or the board would jump by what the fingers have covered already.
    current.startSpan = span;
    onPinchStart();
  }

  function handleMove(event: TouchEvent) {
    const fingers = readFingers(event);
    if (!pinch || !fingers || !lastMiddle) return;
    updateDirection(pinch, fingers.span);
    const scale = pinch.direction
      ? getZoomNextScaleOnTouch(pinch, fingers.span, controller.getMinScale())
      : pinch.startScale;
    // A scroll that one finger had begun stays with the browser.
    const shift = event.cancelable ? difference(lastMiddle, fingers.middle) : undefined;
    lastMiddle = fingers.middle;
    if (event.cancelable) event.preventDefault();
    controller.zoomTowards(scale, clientPointToViewportPoint(viewport, fingers.middle), shift);
  }

  for (const type of ['touchstart', 'touchend', 'touchcancel'] as const) {
    viewport.addEventListener(type, handleFingerChange, { passive: true, signal });
  }
  viewport.addEventListener('touchmove', handleMove, { passive: false, signal });
}
