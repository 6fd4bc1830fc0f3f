import { DAY } from '../utils/timeUtil.ts';
import { fromBase62 } from './base62.ts';
import { getTimestamp } from './timestamp.ts';
import { CLIENT_ID_LENGTH, ELEMENT_ID_REGEX_STR, TIMESTAMP_LENGTH } from './uidConstants.ts';

export const MINIMUM_ELEMENT_TIMESTAMP = Date.UTC(2016, 1, 29);

const ELEMENT_ID_PATTERN = new RegExp(`^${ELEMENT_ID_REGEX_STR}$`);
const TICK_START = TIMESTAMP_LENGTH + CLIENT_ID_LENGTH;

export const startsWithUnderscore = (text: string): boolean => text.startsWith('_');

export function isElementId(text: unknown): boolean {
  if (typeof text !== 'string' || !ELEMENT_ID_PATTERN.test(text)) return false;
  const time = getTimestamp(text);
  return time > MINIMUM_ELEMENT_TIMESTAMP && time < Date.now() + DAY;
}

export const getClientId = (id: string): string => id.slice(TIMESTAMP_LENGTH, TICK_START);

export const getClientTick = (id: string): number => fromBase62(id.slice(TICK_START));

/** Whether the client made the id after the given tick. */
export const checkIdValid = (id: string, clientId: string, tick: number): boolean =>
  isElementId(id) && getClientId(id) === clientId && getClientTick(id) > tick;
