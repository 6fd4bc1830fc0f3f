import { getPointBetween } from '#common/documentOrder/geometry/point.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, getDistance } from '#common/maths/geometry/point.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { DOM_POINTER_TYPES } from '../../utils/domConstants.ts';
import type { ZoomController } from './zoomController.ts';
import { clientPointToViewportPoint } from './zoomEventPositionUtils.ts';
import { getZoomNextScaleOnTouch, type Pinch, ZOOM_DIRECTIONS } from './zoomTouchUtils.ts';

/** Two fingers that only move the board change their distance a little, too. */
const PINCH_THRESHOLD_PX = 16;

type Fingers = { span: number; middle: Point };

function readFingers({ touches }: TouchEvent): Fingers | undefined {
  const [a, b, ...others] = Array.from(touches, getClientPoint);
  if (!a || !b || others.length > 0) return undefined;
  return { span: Math.max(1, getDistance(a, b)), middle: getPointBetween(a, b) };
}

/** Two fingers hold the board: it goes where they go, and grows as they part. One finger scrolls it, by the browser. */
export function listenForTouchZoom(controller: ZoomController, onPinchStart: () => void, signal: AbortSignal) {
  const { viewport } = controller;
  let pinch: Pinch | undefined;
  let lastMiddle: Point | undefined;
  let isPenDown = false;
  let isHandOfPen = false;

  /** The hand that holds a pen rests beside it, often on two points. Until it is lifted, it moves no board. */
  function handlePen({ pointerType, type }: PointerEvent) {
    if (pointerType !== DOM_POINTER_TYPES.PEN) return;
    isPenDown = type === 'pointerdown';
    if (!isPenDown) return;
    isHandOfPen = true;
    pinch = undefined;
  }

  function handleFingerChange(event: TouchEvent) {
    if (pinch) controller.finish();
    const isFirstTouch = event.type === 'touchstart' && event.touches.length === event.changedTouches.length;
    if (isFirstTouch) isHandOfPen = isPenDown;
    const fingers = isHandOfPen ? undefined : readFingers(event);
    pinch = fingers && {
      startSpan: fingers.span,
      startScale: controller.getZoom().scale,
      direction: ZOOM_DIRECTIONS.UNKNOWN,
    };
    lastMiddle = fingers?.middle;
  }

  function updateDirection(current: Pinch, span: number) {
    if (current.direction !== ZOOM_DIRECTIONS.UNKNOWN || Math.abs(span - current.startSpan) < PINCH_THRESHOLD_PX)
      return;
    current.direction = span > current.startSpan ? ZOOM_DIRECTIONS.IN : ZOOM_DIRECTIONS.OUT;
    // The span counts from here, or the board would jump by what the fingers have covered already.
    current.startSpan = span;
    onPinchStart();
  }

  function handleMove(event: TouchEvent) {
    const fingers = readFingers(event);
    if (!pinch || !fingers || !lastMiddle) return;
    updateDirection(pinch, fingers.span);
    const scale =
      pinch.direction === ZOOM_DIRECTIONS.UNKNOWN
        ? pinch.startScale
        : getZoomNextScaleOnTouch(pinch, fingers.span, controller.getMinScale());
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
  for (const type of ['pointerdown', 'pointerup', 'pointercancel'] as const) {
    document.addEventListener(type, handlePen, { capture: true, signal });
  }
  // Of a pen that drags something, the browser does not tell when it is lifted.
  document.addEventListener('dragstart', () => (isPenDown = false), { capture: true, signal });
}
