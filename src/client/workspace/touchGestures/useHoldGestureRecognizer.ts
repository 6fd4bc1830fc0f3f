import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getDistance } from '#common/maths/geometry/point.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import type { TapGesture } from './useTapGestureRecognizer.ts';

const HOLD_TIME = 500;
const MAX_MOVEMENT = 10;

/** Answers whether it has made something of the gesture. The lift of the finger is then no click. */
type HoldHandler = (gesture: TapGesture) => boolean;

function listenForHolds(element: HTMLElement, onHold: HoldHandler) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let start: Point | undefined;
  let isHandled = false;

  function handleStart({ touches, target }: TouchEvent) {
    clearTimeout(timer);
    isHandled = false;
    if (touches.length > 1 || !target) return;
    const location = getClientPoint(touches[0]);
    start = location;
    timer = setTimeout(() => (isHandled = onHold({ location, target })), HOLD_TIME);
  }

  function handleMove({ touches }: TouchEvent) {
    if (start && getDistance(start, getClientPoint(touches[0])) > MAX_MOVEMENT) clearTimeout(timer);
  }

  function handleEnd(event: TouchEvent) {
    clearTimeout(timer);
    if (isHandled && event.cancelable) event.preventDefault();
  }

  const listening = new AbortController();
  const { signal } = listening;
  element.addEventListener('touchstart', handleStart, { passive: true, signal });
  element.addEventListener('touchmove', handleMove, { passive: true, signal });
  element.addEventListener('touchend', handleEnd, { signal });
  element.addEventListener('touchcancel', handleEnd, { signal });
  signal.addEventListener('abort', () => clearTimeout(timer));
  return () => listening.abort();
}

/** Reports a finger that rests on one place of the element. */
export function useHoldGestureRecognizer(ref: RefObject<HTMLElement | null>, onHold: HoldHandler) {
  const handleHold = useEffectEvent(onHold);

  useEffect(() => {
    if (!ref.current) return;
    return listenForHolds(ref.current, handleHold);
  }, [ref]);
}
