import { createHash } from 'node:crypto';
import { DAY, SECOND } from '#common/utils/timeUtil.ts';
import type { Database } from '#server/database/database.ts';
import type { GuestCall } from '../../http/route.ts';
import { createSecretId } from '../ids/idSource.ts';

const COOKIE = 'quorvine-sign-ins';
const SECRET_LENGTH = 24;
const KEPT_FOR = 365 * DAY;
/** Of one browser. On the computer of a school, the cookie would otherwise outgrow what proxies let through. */
const MAX_ACCOUNTS = 20;
/** Of one account. Whoever knows the password can sign in without a cookie any number of times. */
const MAX_BROWSERS = 50;

const hash = (secret: string) => createHash('sha256').update(secret).digest('base64url');

const COOKIE_VALUE = new RegExp(`(?:^|;)\\s*${COOKIE}=([\\w.]+)`);

const readSecrets = ({ cookie = '' }: Pick<GuestCall, 'cookie'>) =>
  cookie.match(COOKIE_VALUE)?.[1]?.split('.').slice(0, MAX_ACCOUNTS) ?? [];

/** The browsers that have signed in to each account: by a secret from that sign-in, of which only the hash is kept. */
export const createKnownBrowsers = (db: Database) => ({
  find: (userId: string, secrets: string[]) =>
    secrets.find((secret) =>
      db.get('SELECT 1 FROM known_browsers WHERE user_id = ? AND hash = ?', userId, hash(secret)),
    ),

  add(userId: string, secret: string) {
    db.run('DELETE /* goes through all */ FROM known_browsers WHERE signed_in_at < ?', Date.now() - KEPT_FOR);
    db.run(
      'INSERT INTO known_browsers (user_id, hash, signed_in_at) VALUES (?, ?, ?)',
      ...[userId, hash(secret), Date.now()],
    );
    db.run(
      `DELETE FROM known_browsers WHERE user_id = ?1 AND hash IN (
         SELECT hash FROM known_browsers WHERE user_id = ?1 ORDER BY signed_in_at DESC LIMIT -1 OFFSET ?2)`,
      ...[userId, MAX_BROWSERS],
    );
  },

  remove(userId: string, secret: string) {
    db.run('DELETE FROM known_browsers WHERE user_id = ? AND hash = ?', userId, hash(secret));
  },

  removeAll(userId: string) {
    db.run('DELETE FROM known_browsers WHERE user_id = ?', userId);
  },
});

/** Answers the caller's secret, if it is a browser that has signed in to the account before. */
export const findKnownBrowser = (call: Pick<GuestCall, 'cookie' | 'knownBrowsers'>, userId: string) =>
  call.knownBrowsers.find(userId, readSecrets(call));

/** Gives the caller a new secret for the account, in place of the last one. No script of the page can read it. */
export function rememberBrowser(call: GuestCall, userId: string) {
  const former = findKnownBrowser(call, userId);
  if (former) call.knownBrowsers.remove(userId, former);
  const secret = createSecretId(SECRET_LENGTH);
  call.knownBrowsers.add(userId, secret);
  const secrets = [secret, ...readSecrets(call).filter((each) => each !== former)].slice(0, MAX_ACCOUNTS);
  const security = call.getAppOrigin().startsWith('https:') ? '; Secure' : '';
  const rules = `Path=/api/auth; Max-Age=${KEPT_FOR / SECOND}; HttpOnly; SameSite=Strict${security}`;
  call.setHeaders({ 'Set-Cookie': `${COOKIE}=${secrets.join('.')}; ${rules}` });
}
