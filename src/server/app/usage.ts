import type { Database } from '../database/database.ts';
import { getHome } from './http/callerAddress.ts';
import { tooManyRequests } from './http/refusals.ts';

export type Use = { amount: number; time: number };

/** Each home has several lines, of which most people use one. It may use this many times as much as a line. */
const HOME_FACTOR = 4;
/** In periods. By then, nothing counts of a key that has gone quiet. */
const KEPT_FOR = 5;

function createMemory() {
  /** The key that was used last is the last. */
  const uses = new Map<string, Use>();
  return {
    get: (key: string) => uses.get(key),
    delete: (key: string) => void uses.delete(key),
    set(key: string, use: Use) {
      uses.delete(key);
      uses.set(key, use);
    },
    forgetUntil(end: number) {
      for (const [key, { time }] of uses) {
        if (time > end) return;
        uses.delete(key);
      }
    },
  };
}

type Uses = ReturnType<typeof createMemory>;

/** Keeps what has been used over a restart. */
export const createUseTable = (db: Database, name: string): Uses => ({
  get: (key) => db.get('SELECT amount, time FROM uses WHERE name = ? AND key = ?', name, key),
  delete: (key) => void db.run('DELETE FROM uses WHERE name = ? AND key = ?', name, key),
  set: (key, { amount, time }) =>
    void db.run('INSERT OR REPLACE INTO uses (name, key, amount, time) VALUES (?, ?, ?, ?)', name, key, amount, time),
  forgetUntil: (end) => void db.run('DELETE FROM uses WHERE name = ? AND time <= ?', name, end),
});

/** How often, or how much, each key has lately used something. In each period, as much as `max` comes back. */
export function createUsage(max: number, period: number, uses = createMemory()) {
  // A clock that was set back counts like one that has gone on.
  const getRest = ({ amount, time }: Use) => Math.max(0, amount - (max * Math.abs(Date.now() - time)) / period);

  /** What the key had used when it was last used, or its share of what its home had. */
  function getLast(key: string): Use {
    const own = uses.get(key) ?? { amount: 0, time: 0 };
    const home = getHome(key);
    const all = home && uses.get(home);
    return all && all.amount / HOME_FACTOR > own.amount ? { ...all, amount: all.amount / HOME_FACTOR } : own;
  }

  return {
    getLast,
    getUsed: (key: string) => getRest(getLast(key)),
    forget: uses.delete,

    add(key: string, amount: number) {
      const time = Date.now();
      uses.forgetUntil(time - KEPT_FOR * period);
      for (const each of [key, getHome(key)]) {
        if (!each) continue;
        const use = uses.get(each);
        uses.set(each, { amount: Math.max(0, (use ? getRest(use) : 0) + amount), time });
      }
    },
  };
}

/** Allows `max` turns in each period for each key. The next one is refused with the message. */
export function createRateLimit(max: number, period: number, message = 'Please try again later.', uses?: Uses) {
  const usage = createUsage(max, period, uses);

  /** Answers whether there is room for so many turns, and takes it. */
  function takeRoom(key: string, count = 1) {
    const hasRoom = usage.getUsed(key) + count <= max;
    if (hasRoom) usage.add(key, count);
    return hasRoom;
  }

  return {
    takeRoom,
    getUsed: usage.getUsed,

    /** Answers a function that gives the turns back, for what turns out not to count. */
    requireTurn(key: string, count = 1) {
      if (!takeRoom(key, count)) throw tooManyRequests(message);
      return () => usage.add(key, -count);
    },
  };
}
