import { onTestFinished, vi } from 'vitest';
import { createDice, type Roll } from '#common/testing/dice.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { openSteppedService, type SteppedService } from './steppedService.ts';

const FIRST_SEED = Number(process.env.QUORVINE_DRILL_SEED ?? 1);

/**
 * Plays so many rounds, each of its own seed. One that throws keeps none of the others from being played, and its error
 * names its seed.
 */
export async function playSeeds(count: number, play: (seed: number) => Promise<void>) {
  const errors: Error[] = [];
  for (let seed = FIRST_SEED; seed < FIRST_SEED + count; seed++) {
    try {
      await play(seed);
    } catch (error) {
      if (!(error instanceof Error)) throw error;
      error.message = `seed ${seed}: ${error.message}`;
      errors.push(error);
    }
  }
  if (errors.length > 1) throw new AggregateError(errors, errors.map(({ message }) => message).join('\n'));
  if (errors.length > 0) throw errors[0];
}

const CHANCES = 1_000_000;

type Round = { service: SteppedService; roll: Roll; seed: number };

/**
 * Plays so many rounds of a drill. The same seed gives the same round, alone or after others: since the ids decide on the
 * order in which a window lists its elements, each round has a time and a service of its own.
 */
export async function playRounds(count: number, play: (round: Round) => Promise<void>) {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  vi.spyOn(console, 'error').mockReturnValue();
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  });

  await playSeeds(count, async (seed) => {
    vi.clearAllTimers();
    vi.setSystemTime(Date.UTC(2026, 0) + seed * 10 * MINUTE);
    const roll = createDice(seed * 7919);
    // The ids, too, decide on what happens in a round.
    const draw = createDice(seed);
    vi.spyOn(Math, 'random').mockImplementation(() => draw(CHANCES) / CHANCES);
    vi.spyOn(crypto, 'getRandomValues').mockImplementation((values) => {
      if (values instanceof Uint32Array) for (const index of values.keys()) values[index] = draw(CHANCES);
      return values;
    });
    const service = openSteppedService(roll);
    vi.stubGlobal('fetch', service.fetch);
    try {
      await play({ service, roll, seed });
    } finally {
      await service.close();
    }
  });
}
