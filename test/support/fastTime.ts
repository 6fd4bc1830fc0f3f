import { noop } from 'es-toolkit';
import { vi } from 'vitest';

const FRAME = 20;

// Taken before a test puts its own timers in the place of the real ones.
const { setImmediate: waitForPromises } = globalThis;

export const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Lets the faked time run on, a frame at a time, with what is drawn in each. */
export function createFastTime(drawFrame: () => void = noop) {
  async function runUntil(isDone: () => boolean, limit = 1_500_000) {
    for (let time = 0; time < limit && !isDone(); time += FRAME) {
      drawFrame();
      vi.advanceTimersByTime(FRAME);
      await new Promise((resolve) => waitForPromises(resolve));
    }
  }

  return {
    runUntil,
    async runThrough(work: Promise<unknown>) {
      let isDone = false;
      const end = work.finally(() => {
        isDone = true;
      });
      await runUntil(() => isDone);
      // Its timers stand still from here on, so it would never end.
      if (!isDone) throw new Error('Something does not come to an end.');
      await end;
    },
  };
}
