import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { PASSWORD_FIELD } from '#common/validation/validationConstants.ts';
import { createSharedTurns, createTurns } from '../../turns.ts';

/** One of the settings that OWASP recommends: 16 MB for each hash. */
export const PASSWORD_COST = { N: 2 ** 14, r: 8, p: 5 };
const KEY_LENGTH = 32;

// Anybody can ask for any number of hashes. They share four threads with all reading and writing of files, so they get
// three, and sign-ups leave two to those who sign in.
const takeTurnForNew = createSharedTurns(1);
// A whole school signs in from one network in the same minutes.
const takeTurnForGuess = createSharedTurns(2, 2);
const accountTurns = createTurns();

export type Guess = {
  /** Networks take turns first: anybody can have many accounts. */
  network: string;
  account: string;
  /** Whether the browser has signed in to the account before. It then goes first within its network. */
  isKnown?: boolean;
  requireTurn(): void;
};

function deriveKey(password: string, salt: string, cost: typeof PASSWORD_COST) {
  // A guess can be of any length. One that is longer than every password is wrong without its end, too.
  const text = password.slice(0, PASSWORD_FIELD.maxLength + 1).normalize('NFKC');
  return new Promise<Buffer>((resolve, reject) => {
    scrypt(text, salt, KEY_LENGTH, cost, (error, key) => (error ? reject(error) : resolve(key)));
  });
}

/** The hash names its cost, so that the cost can be raised later. `network` is where it is asked for. */
export async function hashPassword(password: string, network = '') {
  const salt = randomBytes(16).toString('base64url');
  const key = await takeTurnForNew(network, () => deriveKey(password, salt, PASSWORD_COST));
  return [PASSWORD_COST.N, PASSWORD_COST.r, PASSWORD_COST.p, salt, key.toString('base64url')].join('$');
}

/**
 * Without a hash the answer takes just as long, so that its time does not tell which accounts exist. The limit is tested
 * when the guess has its turn: everybody who signs in would otherwise wait for the thousands that somebody sends at once.
 */
export async function isPasswordRight(
  password: string,
  hash: string | undefined,
  { network, account, isKnown, requireTurn }: Guess,
) {
  const [N, r, p, salt = '', key = ''] = (hash ?? '').split('$');
  async function derive() {
    requireTurn();
    return deriveKey(password, salt, hash ? { N: Number(N), r: Number(r), p: Number(p) } : PASSWORD_COST);
  }
  const derived = await new Promise<Buffer>((resolve, reject) => {
    accountTurns.take(`${account} ${network}`, () => takeTurnForGuess(network, derive, isKnown).then(resolve, reject));
  });
  return Boolean(hash) && timingSafeEqual(derived, Buffer.from(key, 'base64url'));
}
