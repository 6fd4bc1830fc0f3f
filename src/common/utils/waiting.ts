import { delay } from './lib/delay.ts';
import { SECOND } from './timeUtil.ts';

/** Repeats the attempt until the condition holds after one, and gives that attempt's result. */
export async function tryUntil<T>(
  attempt: () => T,
  condition: () => unknown,
  { nTimes = 5, timeout = 50 } = {},
): Promise<T> {
  for (let triesLeft = nTimes; ; triesLeft--) {
    const result = attempt();
    if (condition()) return result;
    if (triesLeft <= 1) throw new Error('tryUntil: Condition not met');
    await delay(timeout);
  }
}

/** Asks after each interval, at least once. Only `true` counts as yes. */
export async function waitUntil(
  predicate: () => unknown,
  { duration = 10 * SECOND, interval = SECOND / 5 } = {},
): Promise<void> {
  let triesLeft = Math.floor(duration / interval);
  do {
    await delay(interval);
    if (predicate() === true) return;
  } while (--triesLeft > 0);
  throw new Error('waitUntil: Predicate did not return true before duration');
}

/** Runs the items one after the other; a rejection ends the run. */
export async function iterateOverPromises<T>(
  handle: (item: T, index: number, items: readonly T[]) => Promise<unknown>,
  items: readonly T[],
  start = 0,
): Promise<void> {
  for (const [index, item] of items.entries()) {
    if (index >= start) await handle(item, index, items);
  }
}
