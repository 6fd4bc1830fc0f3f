import { RADIX } from './uidConstants.ts';

const DIGITS = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ';

export function toBase62(value: number): string {
  const lastDigit = DIGITS.charAt(value % RADIX);
  return value >= RADIX ? toBase62(Math.floor(value / RADIX)) + lastDigit : lastDigit;
}

/** Gives NaN for a text with a character outside the alphabet. */
export function fromBase62(text: string): number {
  let value = 0;
  for (const character of text) {
    const digit = DIGITS.indexOf(character);
    if (digit < 0) return Number.NaN;
    value = value * RADIX + digit;
  }
  return value;
}
