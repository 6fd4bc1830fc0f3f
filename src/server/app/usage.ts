import type { Database } from '../database/database.ts';
import { getHome } from './http/callerAddress.ts';
import { tooManyRequests } from './http/refusals.ts';

/** `time` is when the current period has begun, and `last` when something was used last. */
export type Use = { amount: number; time: number; last: number };

const NONE: Use = { amount: 0, time: 0, last: 0 };

/** Each home has several lines, of which most people use one. It may use this many times as much as a line. */
const HOME_FACTOR = 4;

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
    getOldest: () => uses.entries().next().value,
  };
}

type Uses = ReturnType<typeof createMemory>;

/** Keeps what has been used over a restart. */
export const createUseTable = (db: Database, name: string): Uses => ({
  get: (key) => db.get('SELECT amount, time, last FROM uses WHERE name = ? AND key = ?', name, key),
  delete: (key) => void db.run('DELETE FROM uses WHERE name = ? AND key = ?', name, key),
  set(key, { amount, time, last }) {
    const values = [name, key, amount, time, last];
    db.run('INSERT OR REPLACE INTO uses (name, key, amount, time, last) VALUES (?, ?, ?, ?, ?)', ...values);
  },
  getOldest() {
    const row = db.get<Use & { key: string }>('SELECT * FROM uses WHERE name = ? ORDER BY last LIMIT 1', name);
    return row && [row.key, row];
  },
});

/** How often, or how much, each key has lately used something. After each period, `max` of it no longer counts. */
export function createUsage(max: number, period: number, uses = createMemory()) {
  /** A clock that was set back counts like one that has gone on. */
  const countPeriods = ({ time }: Use) => Math.floor(Math.abs(Date.now() - time) / period);
  const getRest = (use: Use) => Math.max(0, use.amount - max * countPeriods(use));

  /** What counts of the key, or its share of what counts of its home. */
  function get(key: string): Use {
    const home = getHome(key);
    const own = uses.get(key) ?? NONE;
    const all = (home !== undefined && uses.get(home)) || NONE;
    const [rest, share] = [getRest(own), getRest(all) / HOME_FACTOR];
    return share > rest ? { ...all, amount: share } : { ...own, amount: rest };
  }

  /** A few at a time: what has gone quiet is forgotten sooner than new keys come. */
  function forgetOld() {
    for (let count = 0; count < 3; count++) {
      const [key, use] = uses.getOldest() ?? [];
      if (key === undefined || !use || getRest(use) > 0) return;
      uses.delete(key);
    }
  }

  function addTo(key: string, amount: number) {
    const last = Date.now();
    const use = uses.get(key) ?? NONE;
    const rest = getRest(use);
    const time = rest > 0 && use.time <= last ? use.time + countPeriods(use) * period : last;
    uses.set(key, { amount: Math.max(0, rest + amount), time, last });
  }

  return {
    get,
    forget: uses.delete,

    add(key: string, amount: number) {
      forgetOld();
      const home = getHome(key);
      addTo(key, amount);
      if (home !== undefined) addTo(home, amount);
    },
  };
}

/**
 * Allows `max` turns in each period for each key, or `atOnce` when there have been none lately. The next one is refused
 * with the message.
 */
export function createRateLimit(
  max: number,
  period: number,
  message = 'Please try again later.',
  { atOnce = max, uses }: { atOnce?: number; uses?: Uses } = {},
) {
  const usage = createUsage(max, period, uses);
  const getUsed = (key: string) => usage.get(key).amount;

  /** Answers whether there is room for so many turns, and takes it. */
  function takeRoom(key: string, count = 1) {
    const hasRoom = getUsed(key) + count <= atOnce;
    if (hasRoom) usage.add(key, count);
    return hasRoom;
  }

  return {
    takeRoom,
    getUsed,

    /** Answers a function that gives the turns back, for what turns out not to count. */
    requireTurn(key: string, count = 1) {
      if (!takeRoom(key, count)) throw tooManyRequests(message);
      return () => usage.add(key, -count);
    },
  };
}
