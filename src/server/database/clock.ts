import { SECOND } from '#common/utils/timeUtil.ts';
import type { Database } from './database.ts';

/** How far ahead the time is written down, so that it is written seldom. */
const STRIDE = 10 * SECOND;

/**
 * The time that changes carry, and the answers that windows later ask for news since. It never runs backwards, even if
 * the system's clock is set back, or was while the service stood still.
 */
export function createClock(db: Database) {
  let time = db.get<{ value: number }>(`SELECT value FROM counters WHERE name = 'clock'`)?.value ?? 0;
  let end = time;
  // What was written down may be among what a rollback undoes.
  db.onRollback(() => {
    end = 0;
  });

  function writeAhead() {
    const value = time + STRIDE;
    db.run(`INSERT INTO counters (name, value) VALUES ('clock', ?1) ON CONFLICT DO UPDATE SET value = ?1`, value);
    end = value;
  }

  return () => {
    time = Math.max(time, Date.now());
    if (time > end) db.writeIfPossible(writeAhead);
    return time;
  };
}

export type Clock = ReturnType<typeof createClock>;
