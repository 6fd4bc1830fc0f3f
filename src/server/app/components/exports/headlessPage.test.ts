import { setTimeout as wait } from 'node:timers/promises';
import { expect, it, vi } from 'vitest';
import { withdrawHeadlessBrowsers, withHeadlessBrowser } from './headlessPage.ts';

/** Ends at once, which the loan does not depend on. */
const browser = { program: process.execPath, hasSandbox: true };

it('lends a few browsers at a time, however many people export, and none after the end', async () => {
  let [count, most] = [0, 0];
  const lend = () =>
    withHeadlessBrowser(browser, async () => {
      most = Math.max(most, ++count);
      await wait(200);
      count--;
    });
  await Promise.all(Array.from({ length: 6 }, lend));
  expect(most).toBe(2);

  const outcomes = Promise.allSettled(Array.from({ length: 6 }, lend));
  await vi.waitFor(() => expect(count).toBe(2), { interval: 5 });
  await withdrawHeadlessBrowsers();
  expect((await outcomes).filter(({ status }) => status === 'rejected')).toHaveLength(4);
});
