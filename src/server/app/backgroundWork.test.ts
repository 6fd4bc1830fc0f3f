import { expect, it, vi } from 'vitest';
import { repeat } from './backgroundWork.ts';

it('goes on after work that fails, until it is ended', () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const work = vi.fn(() => {
    throw new Error('database is locked');
  });
  const stop = repeat('Old files could not be removed', 1000, work);
  vi.advanceTimersByTime(2000);
  stop();
  vi.advanceTimersByTime(2000);
  expect(work).toHaveBeenCalledTimes(3);
  vi.useRealTimers();
});
