import { DAY, YEAR } from '../utils/timeUtil.ts';
import { fromBase62 } from './base62.ts';
import { createTimestamp, getTimestamp } from './timestamp.ts';
import { CLIENT_ID_LENGTH, ELEMENT_ID_REGEX_STR, TIMESTAMP_LENGTH } from './uidConstants.ts';

export const MINIMUM_ELEMENT_TIMESTAMP = Date.UTC(2016, 1, 29);

const ELEMENT_ID_PATTERN = new RegExp(`^${ELEMENT_ID_REGEX_STR}$`);
const TICK_START = TIMESTAMP_LENGTH + CLIENT_ID_LENGTH;

export const startsWithUnderscore = (text: string): boolean => text.startsWith('_');

const readTime = (text: unknown) =>
  typeof text === 'string' && ELEMENT_ID_PATTERN.test(text) ? getTimestamp(text) : Number.NaN;

export function isElementId(text: unknown): boolean {
  const time = readTime(text);
  return time > MINIMUM_ELEMENT_TIMESTAMP && time < Date.now() + DAY;
}

/** Whether nothing but a clock speaks against the id: either that of whoever made it, or the one here. */
export const isIdFromFuture = (text: unknown): boolean => readTime(text) >= Date.now() + DAY;

/** The same id for something that was made earlier. In every process, one id leads to the same other one. */
export const toPastId = (id: string): string =>
  createTimestamp(MINIMUM_ELEMENT_TIMESTAMP + DAY + (getTimestamp(id) % YEAR)) + id.slice(TIMESTAMP_LENGTH);

export const getClientId = (id: string): string => id.slice(TIMESTAMP_LENGTH, TICK_START);

export const withClientId = (id: string, clientId: string): string =>
  id.slice(0, TIMESTAMP_LENGTH) + clientId + id.slice(TICK_START);

export const getClientTick = (id: string): number => fromBase62(id.slice(TICK_START));

/** Whether the client made the id after the given tick. */
export const checkIdValid = (id: string, clientId: string, tick: number): boolean =>
  isElementId(id) && getClientId(id) === clientId && getClientTick(id) > tick;
