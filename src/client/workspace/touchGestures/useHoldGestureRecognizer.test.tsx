import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useHoldGestureRecognizer } from './useHoldGestureRecognizer.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const target = document.createElement('div');

/** Sends a touch event, and answers whether the browser may go on with it. */
function send(type: string, ...xs: number[]) {
  const touches = xs.map((clientX) => ({ clientX, clientY: 0 }));
  return target.dispatchEvent(Object.assign(new Event(type, { cancelable: true }), { touches }));
}

it.each([
  ['rests', () => send('touchmove', 105), [{ location: { x: 100, y: 0 }, target }]],
  ['moves on', () => send('touchmove', 120), []],
  ['is lifted', () => send('touchend'), []],
  ['is joined by a second one', () => send('touchstart', 100, 200), []],
])('a finger that %s', (_name, goOn, expected) => {
  const onHold = vi.fn(() => true);
  renderHook(() => useHoldGestureRecognizer({ current: target }, onHold));
  send('touchstart', 100);
  goOn();
  vi.advanceTimersByTime(600);
  expect(onHold.mock.calls.flat()).toEqual(expected);
  // The lift that ends a hold is no click.
  expect(send('touchend')).toBe(expected.length === 0);
});
