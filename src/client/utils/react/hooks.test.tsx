/*
 * Exercises timing and lifecycle hooks and the throttling decorator on a fake clock, which is
 * installed before each test and removed after it. A test renders a hook or view, moves the clock
 * by `wait` and checks what came out, so the limits can be tested to the millisecond.
 */
import { act, render, renderHook } from '@testing-library/react';
import { StrictMode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { renderThrottleDecorator } from './decorators.tsx';
import { useAnimationFrameLoop } from './useAnimationFrameLoop.ts';
import { useBodyClass } from './useBodyClass.ts';
import { useDebouncedCallback } from './useRateLimitedCallback.ts';
import { useStalledBoolean } from './useStalledBoolean.ts';
import { useUpdateEffect } from './useUpdateEffect.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Timers that fire here set React state, so the clock moves inside `act`, which applies the
 * resulting renders before the next assertion.
 */
const wait = (milliseconds: number) => act(() => void vi.advanceTimersByTime(milliseconds));

it('shows a short busy phase for the minimum time', () => {
  const { result, rerender } = renderHook((isBusy) => useStalledBoolean(isBusy), { initialProps: true });
  wait(200);
  rerender(false);
  // The flag fell at 200, which leaves 800 of the default minimum of 1000: it still holds after
  // 799 and drops with the next millisecond.
  wait(799);
  expect(result.current).toBe(true);
  wait(1);
  expect(result.current).toBe(false);
});

it('keeps a debounced call through a redraw and drops it when a dependency changes', () => {
  const save = vi.fn();
  const { result, rerender } = renderHook((id) => useDebouncedCallback((text: string) => save(id, text), 100, [id]), {
    initialProps: 'a',
  });
  result.current('dropped');
  // Going from `a` to `b` changes the dependencies and cancels the held call; the later redraw
  // with the same `b` must not.
  rerender('b');
  wait(100);
  result.current('kept');
  rerender('b');
  wait(100);
  expect(save.mock.calls).toEqual([['b', 'kept']]);
});

it('skips an update effect at mount, in strict mode too', () => {
  const effect = vi.fn();
  const { rerender } = renderHook((value) => useUpdateEffect(effect, [value]), {
    initialProps: 1,
    wrapper: StrictMode,
  });
  // Strict mode runs the mount effects twice, and the second run must not pass for an update.
  expect(effect).not.toHaveBeenCalled();
  rerender(2);
  expect(effect).toHaveBeenCalledOnce();
});

it('keeps a body class until the last view that wants it has gone', () => {
  const first = renderHook(() => useBodyClass('locked'));
  const second = renderHook(() => useBodyClass('locked'));
  first.unmount();
  expect(document.body.className).toBe('locked');
  second.unmount();
  expect(document.body.className).toBe('');
});

it('lets a step stop its frame loop', () => {
  // `result` is declared only below, which works because the step first runs in a frame, after
  // that assignment.
  const step = vi.fn((): void => result.current.stop());
  const { result } = renderHook(() => useAnimationFrameLoop(step));
  result.current.start();
  wait(100);
  expect(step).toHaveBeenCalledOnce();
});

it('draws a throttled view once per frame with the latest props', () => {
  const drawn: number[] = [];
  const View = renderThrottleDecorator(({ x }: { x: number }) => <i>{drawn.push(x)}</i>);
  const { rerender } = render(<View x={1} />);
  rerender(<View x={2} />);
  // This replaces 2 before a frame has come, so 2 is never drawn.
  rerender(<View x={3} />);
  wait(100);
  expect(drawn).toEqual([1, 3]);
});
