/*
 * Runs createSharedTurns with small limits, and records in which order work begins and how much of
 * it goes on at once.
 */
import { expect, it } from 'vitest';
import { createSharedTurns } from './turns.ts';

it('does what many people ask for in rotation, and one thing of each at a time', async () => {
  const takeTurn = createSharedTurns(2);
  const begun: string[] = [];
  const atWork = new Set<string>();
  const ask = (person: string, count: number) =>
    Array.from({ length: count }, () =>
      takeTurn(person, async () => {
        expect(atWork).not.toContain(person);
        atWork.add(person);
        expect(atWork.size).toBeLessThanOrEqual(2);
        begun.push(person);
        await new Promise(setImmediate);
        atWork.delete(person);
      }),
    );
  await Promise.all([...ask('ann', 4), ...ask('bob', 2), ...ask('eve', 2)]);
  // When ann's first ends, she goes to the back, and bob is still at work, so eve begins. When
  // bob's ends, eve is busy, so ann is next. The last two are what only ann still waits for.
  expect(begun.join(' ')).toBe('ann bob eve ann bob eve ann ann');
});

// With room for one, the second would never begin if a failure did not give its room back.
it('goes on after a failure, and tells it to who has asked', async () => {
  const takeTurn = createSharedTurns(1);
  const failure = takeTurn('ann', () => Promise.reject(new Error('broken')));
  const next = takeTurn('ann', async () => 'done');
  await expect(failure).rejects.toThrow('broken');
  expect(await next).toBe('done');
});
