import { noop, withTimeout } from 'es-toolkit';
import { delay } from '#common/utils/lib/delay.ts';
import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';

/** Code that makes a step cannot come while the service is away. */
const MAX_WAIT = 3 * SECOND;

/** Code that has gone with an older build never comes, and whoever works on without it can still undo the rest. */
const MAX_AGE = MINUTE;

const coming = new Set<Promise<unknown>>();

/**
 * Announces a wait between what the user has done, such as a paste or a drop, and the step that it makes. An undo would
 * otherwise take back the step before that. Of several waits in a row, each is announced.
 */
export function beforeStep<Result>(wait: Promise<Result>) {
  coming.add(wait);
  withTimeout(() => wait, MAX_AGE)
    .catch(noop)
    .finally(() => coming.delete(wait));
  return wait;
}

/** Loads the code that makes a step. */
export const loadForStep = <Loaded>(load: () => Promise<Loaded>) => beforeStep(loadOnceServed(load));

export const isStepComing = () => coming.size > 0;

/** Answers false if that takes too long. */
export async function whenStepsHaveCome() {
  let isLate = false;
  const lateness = delay(MAX_WAIT).then(() => {
    isLate = true;
  });
  while (isStepComing() && !isLate) {
    await Promise.race([Promise.allSettled(coming), lateness]);
    // The next wait of the same step begins.
    await delay(0);
  }
  return !isStepComing();
}
