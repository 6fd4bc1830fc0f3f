import { randomInt } from 'es-toolkit';
import { toBase62 } from './base62.ts';
import { RADIX } from './uidConstants.ts';

/** The text is for keys, not for secrets. It is drawn digit by digit, since one number holds only eight of them. */
export const randomString = (length: number): string =>
  Array.from({ length }, () => toBase62(randomInt(RADIX))).join('');
