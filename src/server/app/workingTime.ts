import { setTimeout as wait } from 'node:timers/promises';
import { SECOND } from '#common/utils/timeUtil.ts';
import { createUsage } from './usage.ts';

/** In ms. Nobody who works normally needs more at once, not even with ten windows. */
const FREE = SECOND;
const LONGEST_WAIT = 5 * SECOND;

const PERIOD = 100;

/** For how many ms everybody else has waited for each person's work. Half of the time that passes makes up for it. */
const usage = createUsage(PERIOD / 2, PERIOD);

/** In ms. It does not go on while other programs have the processor, for which nobody here can be blamed. */
export function getWorkingTime() {
  const { user, system } = process.threadCpuUsage();
  return (user + system) / 1000;
}

/** Does the work, and counts its time for the person. What it waits for itself does not count. */
export function workFor<Result>(person: string, work: () => Result): Result {
  const start = getWorkingTime();
  try {
    return work();
  } finally {
    usage.add(person, getWorkingTime() - start);
  }
}

/** Resolves when the person may have the next turn, since the others have had as much of the service. */
export async function waitForTurn(person: string) {
  const excess = usage.get(person).amount - FREE;
  if (excess > 0) await wait(Math.min(2 * excess, LONGEST_WAIT));
}
