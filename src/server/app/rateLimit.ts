import { without } from 'es-toolkit';
import { tooManyRequests } from './http/refusals.ts';

/** Allows `count` turns for each key within any stretch of `period` milliseconds. The next one is refused with the message. */
export function createRateLimit(count: number, period: number, message: string) {
  const turnsByKey = new Map<string, { time: number }[]>();

  return {
    /** Answers a function that gives the turn back, for what turns out not to count. */
    requireTurn(key = '') {
      const turn = { time: Date.now() };
      const turns = (turnsByKey.get(key) ?? []).filter(({ time }) => turn.time - time < period);
      if (turns.length >= count) throw tooManyRequests(message);
      turnsByKey.set(key, [...turns, turn]);
      return () => {
        turnsByKey.set(key, without(turnsByKey.get(key) ?? [], turn));
      };
    },
  };
}
