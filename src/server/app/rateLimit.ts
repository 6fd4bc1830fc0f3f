/** Allows `count` turns for each key within any stretch of `period` milliseconds. */
export function createRateLimit(count: number, period: number) {
  const turnsByKey = new Map<string, number[]>();

  return {
    takeTurn(key: string) {
      const now = Date.now();
      const turns = (turnsByKey.get(key) ?? []).filter((time) => now - time < period);
      if (turns.length >= count) return false;
      turnsByKey.set(key, [...turns, now]);
      return true;
    },
  };
}
