import { setTimeout as wait } from 'node:timers/promises';
import { SECOND } from '#common/utils/timeUtil.ts';
import { createUsage } from './usage.ts';

/** In ms. Nobody who works normally needs more at once, not even with ten windows. */
const FREE = SECOND;
const LONGEST_WAIT = 5 * SECOND;

/** For how many ms everybody else has waited for each person's work. Half of the time that passes makes up for it. */
const usage = createUsage(FREE, 2 * FREE);

export const noteTime = (person: string, start: number) => usage.add(person, performance.now() - start);

/** Does the work, and counts its time for the person. What it waits for itself does not count. */
export function workFor<Result>(person: string, work: () => Result): Result {
  const start = performance.now();
  try {
    return work();
  } finally {
    noteTime(person, start);
  }
}

/** In ms: how long the others still need to have had as much of the service. */
export const getDebt = (person: string) => 2 * Math.max(0, usage.getUsed(person) - FREE);

/** Resolves when the person may have the next turn. */
export async function waitForTurn(person: string) {
  const debt = getDebt(person);
  if (debt > 0) await wait(Math.min(debt, LONGEST_WAIT));
}
