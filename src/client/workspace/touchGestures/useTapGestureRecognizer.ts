import { meanBy } from 'es-toolkit';
import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getDistance } from '#common/maths/geometry/point.ts';

type TimedPoint = Point & { time: number };
type TouchPoint = { identifier: number; start: TimedPoint; end?: TimedPoint };

type TapOptions = { requiredTouches: number; maxTouchDuration: number; maxMovementThreshold: number };

/** `location` lies between the fingers; `target` was under the first of them. */
export type TapGesture = { location: Point; target: EventTarget };

const readTouch = ({ clientX, clientY }: Touch, { timeStamp }: Event) => ({ x: clientX, y: clientY, time: timeStamp });

const averagePoint = (points: Point[]) => ({ x: meanBy(points, ({ x }) => x), y: meanBy(points, ({ y }) => y) });

function swallow(event: Event) {
  if (event.cancelable) event.preventDefault();
  event.stopPropagation();
}

function listenForTaps(element: HTMLElement, options: TapOptions, onTap: (tap: TapGesture) => void) {
  let tracked: { points: TouchPoint[]; target: EventTarget } | undefined;

  function handleStart(event: TouchEvent) {
    const touches = [...event.touches];
    const target = touches[0]?.target;
    const points = touches.map((touch) => ({ identifier: touch.identifier, start: readTouch(touch, event) }));
    tracked = target && points.length === options.requiredTouches ? { points, target } : undefined;
  }

  const isTap = ({ start, end = start }: TouchPoint, index: number) =>
    getDistance(start, end) <= options.maxMovementThreshold &&
    (index > 0 || end.time - start.time <= options.maxTouchDuration);

  function handleEnd(event: TouchEvent) {
    if (!tracked) return;
    const { points, target } = tracked;
    for (const touch of event.changedTouches) {
      const point = points.find(({ identifier }) => identifier === touch.identifier);
      if (point) point.end = readTouch(touch, event);
    }

    const ends = points.flatMap(({ end }) => end ?? []);
    if (ends.length < points.length) return;
    tracked = undefined;
    if (!points.every(isTap)) return;
    swallow(event);
    onTap({ location: averagePoint(ends), target });
  }

  const listening = new AbortController();
  const { signal } = listening;
  element.addEventListener('touchstart', handleStart, { passive: true, signal });
  element.addEventListener('touchend', handleEnd, { signal });
  element.addEventListener('touchcancel', () => (tracked = undefined), { signal });
  element.addEventListener('click', (event) => tracked && swallow(event), { signal });
  return () => listening.abort();
}

/** Reports a short tap of several fingers on the element. */
export function useTapGestureRecognizer(
  ref: RefObject<HTMLElement | null>,
  onTap: (tap: TapGesture) => void,
  { requiredTouches = 2, maxTouchDuration = 500, maxMovementThreshold = 20 }: Partial<TapOptions> = {},
) {
  const handleTap = useEffectEvent(onTap);

  useEffect(() => {
    if (!ref.current) return;
    return listenForTaps(ref.current, { requiredTouches, maxTouchDuration, maxMovementThreshold }, handleTap);
  }, [ref, requiredTouches, maxTouchDuration, maxMovementThreshold]);
}
