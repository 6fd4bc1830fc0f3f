import { randomBytes, randomInt } from 'node:crypto';
import { toBase62 } from '#common/uid/base62.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { CLIENT_ID_LENGTH, RADIX, TICK_MAX } from '#common/uid/uidConstants.ts';
import type { Database } from '../../../database/database.ts';

/** Processes count their provisional client ids up from 1, so the ones that are handed out start far above. */
const FIRST_CLIENT_NUMBER = RADIX ** 4;

/** 24 hexadecimal digits, the first 8 the time in seconds. */
export const createObjectId = (time = Date.now()) =>
  Math.floor(time / 1000)
    .toString(16)
    .padStart(8, '0') + randomBytes(8).toString('hex');

/** Letters and digits that cannot be guessed. */
export const createSecretId = (length: number) => Array.from({ length }, () => toBase62(randomInt(RADIX))).join('');

export function createIdSource(db: Database) {
  /** 1, 2, 3 and so on for each name, across restarts. */
  const nextNumber = (name: string) =>
    db.get<{ value: number }>(
      'INSERT INTO counters (name, value) VALUES (?, 1) ON CONFLICT DO UPDATE SET value = value + 1 RETURNING value',
      name,
    )?.value ?? 1;

  const nextClientId = () => toBase62(FIRST_CLIENT_NUMBER + nextNumber('clientId')).padStart(CLIENT_ID_LENGTH, '0');

  const ownClientId = nextClientId();
  let tick = 0;
  let time = 0;

  /** When the ticks are used up, the next ids are dated a second later, so that a large copy gets no id twice. */
  function nextElementId() {
    tick = (tick + 1) % TICK_MAX;
    time = Math.max(Date.now(), tick === 0 ? time + 1000 : time);
    return createElementId(ownClientId, tick, time);
  }

  return { nextNumber, nextClientId, nextElementId };
}
