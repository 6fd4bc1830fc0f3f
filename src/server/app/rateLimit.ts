import { without } from 'es-toolkit';
import { tooManyRequests } from './http/refusals.ts';

/** Allows `count` turns for each key within any stretch of `period` milliseconds. The next one is refused with the message. */
export function createRateLimit(count: number, period: number, message: string) {
  const turnsByKey = new Map<string, number[]>();

  return {
    /** Answers a function that gives the turn back, for work of which only what goes on at the same time is dear. */
    requireTurn(key = '') {
      const now = Date.now();
      const turns = (turnsByKey.get(key) ?? []).filter((time) => now - time < period);
      if (turns.length >= count) throw tooManyRequests(message);
      turnsByKey.set(key, [...turns, now]);
      return () => {
        turnsByKey.set(key, without(turnsByKey.get(key) ?? [], now));
      };
    },
  };
}
