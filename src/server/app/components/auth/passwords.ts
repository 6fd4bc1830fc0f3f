import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';

// One of the settings that OWASP recommends: 16 MB for each hash.
const COST = { N: 2 ** 14, r: 8, p: 5 };
const KEY_LENGTH = 32;

const deriveKey = (password: string, salt: string, cost: typeof COST) =>
  new Promise<Buffer>((resolve, reject) => {
    scrypt(password.normalize('NFKC'), salt, KEY_LENGTH, cost, (error, key) => (error ? reject(error) : resolve(key)));
  });

/** The hash names its cost, so that the cost can be raised later. */
export async function hashPassword(password: string) {
  const salt = randomBytes(16).toString('base64url');
  const key = await deriveKey(password, salt, COST);
  return [COST.N, COST.r, COST.p, salt, key.toString('base64url')].join('$');
}

/** Without a hash the answer takes just as long, so that its time does not tell which accounts exist. */
export async function isPasswordRight(password: string, hash: string | undefined) {
  const [N, r, p, salt = '', key = ''] = (hash ?? '').split('$');
  const derived = await deriveKey(password, salt, hash ? { N: Number(N), r: Number(r), p: Number(p) } : COST);
  return Boolean(hash) && timingSafeEqual(derived, Buffer.from(key, 'base64url'));
}
