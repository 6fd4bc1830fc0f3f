import { getPointBetween } from '#common/documentOrder/geometry/point.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getDistance } from '#common/maths/geometry/point.ts';
import { createGetRelativePositionFromEventFn, getClientPoint } from './domEventUtil.ts';
import { clientToPagePosition, preventDefault } from './domUtil.ts';

/** A touch event, or a pointer event in its place. */
type Touches = { touches?: ArrayLike<{ clientX: number; clientY: number }>; pageX?: number; pageY?: number };

const getTouchPoints = ({ touches = [] }: Touches) => Array.from(touches, getClientPoint);

export function getGestureSize(event: Touches): number {
  const [first, second] = getTouchPoints(event);
  return first && second ? getDistance(first, second) : 0;
}

export function getGestureCentre(event: Touches): Point {
  const [first, second] = getTouchPoints(event);
  return first && second ? getPointBetween(first, second) : { x: 0, y: 0 };
}

export const getClientPositionFromTouchEvent = (event: Touches): Point =>
  getTouchPoints(event)[0] ?? { x: event.pageX ?? 0, y: event.pageY ?? 0 };

export const getPagePositionFromTouchEvent = (event: Touches) =>
  clientToPagePosition(getClientPositionFromTouchEvent(event));

export const getRelativePositionFromTouchEvent = createGetRelativePositionFromEventFn(getPagePositionFromTouchEvent);

/**
 * For a press on what follows the finger itself. Chromium lets a quick finger's scroll run on even where `touch-action`
 * forbids scrolling, and the next tap would do no more than stop that.
 */
export const preventFling = ({ currentTarget }: { currentTarget: EventTarget }) =>
  currentTarget.addEventListener('touchmove', preventDefault, { passive: false });
