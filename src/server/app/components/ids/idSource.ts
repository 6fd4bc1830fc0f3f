import { randomBytes, randomInt } from 'node:crypto';
import { toBase62 } from '#common/uid/base62.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { CLIENT_ID_LENGTH, RADIX, TICK_MAX } from '#common/uid/uidConstants.ts';
import type { Database } from '#server/database/database.ts';

/** Processes count their provisional client ids up from 1, so the ones that are handed out start far above. */
const FIRST_CLIENT_NUMBER = RADIX ** 4;

/** 24 hexadecimal digits, the first 8 the time in seconds. */
export const createObjectId = (time = Date.now()) =>
  Math.floor(time / 1000)
    .toString(16)
    .padStart(8, '0') + randomBytes(8).toString('hex');

/** Letters and digits that cannot be guessed. */
export const createSecretId = (length: number) => Array.from({ length }, () => toBase62(randomInt(RADIX))).join('');

/** How many client ids are written down ahead: windows can be opened on a full disk, too. */
const STOCK = 10_000;

/** Answers 1, 2, 3 and so on. After a restart, what was left of the stock is skipped, so that no number comes twice. */
function createNumbers(db: Database) {
  const readEnd = () => db.get<{ value: number }>(`SELECT value FROM counters WHERE name = 'clientId'`)?.value ?? 0;
  let last = readEnd();
  let end = last;
  // What was written down may be among what a rollback undoes.
  db.onRollback(() => {
    end = readEnd();
  });

  function fillUp() {
    const value = last + STOCK;
    db.run(`INSERT INTO counters (name, value) VALUES ('clientId', ?1) ON CONFLICT DO UPDATE SET value = ?1`, value);
    end = value;
  }

  return () => {
    if (last >= end) fillUp();
    else if (end - last < STOCK / 2) db.writeIfPossible(fillUp);
    last += 1;
    return last;
  };
}

export function createIdSource(db: Database) {
  const nextNumber = createNumbers(db);
  const nextClientId = () => toBase62(FIRST_CLIENT_NUMBER + nextNumber()).padStart(CLIENT_ID_LENGTH, '0');

  const ownClientId = nextClientId();
  let tick = 0;
  let time = 0;

  /** When the ticks are used up, the next ids are dated a second later, so that a large copy gets no id twice. */
  function nextElementId() {
    tick = (tick + 1) % TICK_MAX;
    time = Math.max(Date.now(), tick === 0 ? time + 1000 : time);
    return createElementId(ownClientId, tick, time);
  }

  return { nextClientId, nextElementId };
}
