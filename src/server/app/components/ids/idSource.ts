import { randomBytes, randomInt } from 'node:crypto';
import { toBase62 } from '#common/uid/base62.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { RADIX, TICK_MAX } from '#common/uid/uidConstants.ts';
import type { Database } from '#server/database/database.ts';
import { createClientIds } from './clientIds.ts';

/** 24 hexadecimal digits, the first 8 the time in seconds. */
export const createObjectId = (time = Date.now()) =>
  Math.floor(time / 1000)
    .toString(16)
    .padStart(8, '0') + randomBytes(8).toString('hex');

/** Letters and digits that cannot be guessed. */
export const createSecretId = (length: number) => Array.from({ length }, () => toBase62(randomInt(RADIX))).join('');

export function createIdSource(db: Database) {
  const { drawFree, keepForService, ...clientIds } = createClientIds(db);
  const ownClientId = drawFree();
  keepForService(ownClientId);
  let tick = 0;
  let time = 0;

  /** When the ticks are used up, the next ids are dated a second later, so that a large copy gets no id twice. */
  function nextElementId() {
    tick = (tick + 1) % TICK_MAX;
    time = Math.max(Date.now(), tick === 0 ? time + 1000 : time);
    return createElementId(ownClientId, tick, time);
  }

  return { ...clientIds, nextClientId: drawFree, nextElementId };
}
