/*
 * Plays a tap on a fake clock and checks that a new value stays hidden between the lifting of the
 * finger and the click.
 */
import { act, fireEvent, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useHeldDuringPress } from './useHeldDuringPress.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('holds the value until the click of a tap, which comes some time after the finger has lifted', () => {
  const { result, rerender } = renderHook(useHeldDuringPress, { initialProps: 'before' });
  const pass = (time: number) => act(() => vi.advanceTimersByTime(time));

  fireEvent.pointerDown(document.body, { pointerType: 'touch' });
  fireEvent.pointerUp(document.body, { pointerType: 'touch' });
  pass(50);
  rerender('after');
  expect(result.current).toBe('before');

  // At 50 the touch release, due after 500, is still waiting; the click replaces it with a timer
  // of 0.
  fireEvent.click(document.body);
  pass(1);
  expect(result.current).toBe('after');
});
