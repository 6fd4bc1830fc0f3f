import { scryptSync } from 'node:crypto';

/** Each hash names its own cost. With the usual one, a test of some hundred passwords would take minutes. */
export const hashCheaply = (password: string) =>
  `2$1$1$salt$${scryptSync(password, 'salt', 32, { N: 2, r: 1, p: 1 }).toString('base64url')}`;
