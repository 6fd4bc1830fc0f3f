import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { iterateOverPromises, tryUntil, waitUntil } from './waiting.ts';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

async function settle(promise: Promise<unknown>) {
  const start = Date.now();
  const outcome = promise.catch((error: Error) => error.message);
  await vi.runAllTimersAsync();
  return [await outcome, Date.now() - start];
}

it.each([
  [3, 3, 100],
  [6, 'tryUntil: Condition not met', 200],
])('tries something that needs %i attempts', async (needed, outcome, elapsed) => {
  let attempts = 0;
  expect(
    await settle(
      tryUntil(
        () => ++attempts,
        () => attempts === needed,
      ),
    ),
  ).toEqual([outcome, elapsed]);
});

it.each([
  [true, undefined, 200],
  [1, 'waitUntil: Predicate did not return true before duration', 10_000],
])('waits on a predicate that answers %s', async (answer, outcome, elapsed) => {
  expect(await settle(waitUntil(() => answer))).toEqual([outcome, elapsed]);
});

it('handles items in turn from the start position until one fails', async () => {
  const handle = vi.fn((item: string) => (item === 'c' ? Promise.reject(new Error(item)) : Promise.resolve()));
  await expect(iterateOverPromises(handle, ['a', 'b', 'c', 'd'], 1)).rejects.toThrow('c');
  expect(handle.mock.calls.map(([item]) => item)).toEqual(['b', 'c']);
});
