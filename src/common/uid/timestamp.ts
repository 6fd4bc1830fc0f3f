import { fromBase62, toBase62 } from './base62.ts';
import { TIME_DIVISOR, TIMESTAMP_LENGTH } from './uidConstants.ts';

export const createTimestamp = (ms: number, divisor = TIME_DIVISOR): string => toBase62(Math.floor(ms / divisor));

const parseTimestamp = (text: string): number => fromBase62(text) * TIME_DIVISOR;

/** When an id was made, in milliseconds. */
export const getTimestamp = (id: string): number => parseTimestamp(id.slice(0, TIMESTAMP_LENGTH));
