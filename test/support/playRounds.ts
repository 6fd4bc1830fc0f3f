import { onTestFinished, vi } from 'vitest';
import { createDice, type Roll } from '#common/testing/dice.ts';
import { openSteppedService, type SteppedService } from './steppedService.ts';

const FIRST_SEED = Number(process.env.QUORVINE_DRILL_SEED ?? 1);

type Round = { service: SteppedService; roll: Roll; seed: number };

/** Plays so many rounds of a drill with a service and a clock of their own. The same seed gives the same round. */
export async function playRounds(count: number, play: (round: Round) => Promise<void>) {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  vi.spyOn(console, 'error').mockReturnValue();
  let roll: Roll;
  const service = openSteppedService((sides) => roll(sides));
  vi.stubGlobal('fetch', service.fetch);
  onTestFinished(async () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    await service.close();
  });

  for (let seed = FIRST_SEED; seed < FIRST_SEED + count; seed++) {
    roll = createDice(seed * 7919);
    await play({ service, roll, seed });
    // Clearing the timers sets the clock back, and the next round would make ids that are taken.
    const end = Date.now();
    vi.clearAllTimers();
    vi.setSystemTime(end);
  }
}
