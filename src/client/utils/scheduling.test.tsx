/*
 * Checks on fake timers which call of a burst gets through: the frame throttle keeps the arguments
 * of the last, the idle throttle those of the first. It also covers cancelling and the two-frame
 * debounce.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { animationFrameDebounce, rafThrottle } from './animationFrames.ts';
import { rICThrottle } from './rIC.ts';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

describe.each([
  ['frame', rafThrottle, 3],
  ['idle', rICThrottle, 1],
])('the %s throttle', (_name, throttle, keptCall) => {
  it(`runs a burst once, as call ${keptCall}, and then schedules anew`, () => {
    const run = vi.fn();
    const throttled = throttle(run);
    for (const call of [1, 2, 3]) throttled(call);
    vi.runAllTimers();
    throttled(4);
    vi.runAllTimers();
    expect(run.mock.calls).toEqual([[keptCall], [4]]);
  });

  it('drops a cancelled call', () => {
    const run = vi.fn();
    const throttled = throttle(run);
    throttled(1);
    throttled.cancel();
    // This call must schedule anew after the cancel, not be swallowed as part of the dropped
    // burst.
    throttled(2);
    vi.runAllTimers();
    expect(run.mock.calls).toEqual([[2]]);
  });
});

it('debounces a call that is already waiting for its second frame', () => {
  const run = vi.fn();
  const debounced = animationFrameDebounce(run);
  debounced(1);
  vi.advanceTimersToNextFrame();
  // Call 1 has waited one of its two frames. Call 2 starts the count again, so nothing runs at the
  // second frame and 2 runs at the third.
  debounced(2);
  vi.advanceTimersToNextFrame();
  expect(run).not.toHaveBeenCalled();
  vi.advanceTimersToNextFrame();
  expect(run.mock.calls).toEqual([[2]]);
});
