import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { tooManyRequests } from '../../http/refusals.ts';

const FREE_FAILURES = 5;
/** Behind one router, or the server that adds HTTPS, a whole school has one address. */
const FREE_FAILURES_OF_ADDRESS = 50;
const LONGEST_WAIT = MINUTE;
/** So long without another one makes up for one failure: behind one address, somebody always mistypes. */
const TIME_FOR_ONE = MINUTE;
const FORGET_AFTER = 15 * MINUTE;
const MAX_EMAIL_LENGTH = 254;

/** The address is cut, since anybody can send one of any length. */
export const getAccountKey = (email: string) => `account ${email.slice(0, MAX_EMAIL_LENGTH)}`;
const ADDRESS_KEY_START = 'address ';
export const getAddressKey = (ip = '') => ADDRESS_KEY_START + ip;

/** Slows the guessing of passwords down. A key stands for an account or for a network address. */
export function createSignInLimit() {
  const failures = new Map<string, { count: number; time: number }>();

  function getWait(key: string) {
    const failure = failures.get(key);
    const excess =
      (failure?.count ?? 0) - (key.startsWith(ADDRESS_KEY_START) ? FREE_FAILURES_OF_ADDRESS : FREE_FAILURES);
    if (!failure || excess < 0) return 0;
    return failure.time + Math.min(SECOND * 2 ** excess, LONGEST_WAIT) - Date.now();
  }

  return {
    requireTurn(keys: string[]) {
      const seconds = Math.ceil(Math.max(...keys.map(getWait)) / SECOND);
      if (seconds <= 0) return;
      throw tooManyRequests(
        `Too many failed attempts. Try again in ${seconds} ${seconds === 1 ? 'second' : 'seconds'}.`,
      );
    },

    countFailure(keys: string[]) {
      const now = Date.now();
      for (const [key, { time }] of failures) if (now - time > FORGET_AFTER) failures.delete(key);
      for (const key of keys) {
        const { count, time } = failures.get(key) ?? { count: 0, time: now };
        const left = Math.max(0, count - Math.floor((now - time) / TIME_FOR_ONE));
        failures.set(key, { count: left + 1, time: now });
      }
    },

    forget: (key: string) => failures.delete(key),
  };
}
