import { timingSafeEqual } from 'node:crypto';

/** Takes as long for a near miss as for any other text of that length. */
export function isSameSecret(given: string, expected: string) {
  const [a, b] = [Buffer.from(given), Buffer.from(expected)];
  return a.length === b.length && timingSafeEqual(a, b);
}
