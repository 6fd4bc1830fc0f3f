import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { getNetwork } from '../../http/callerAddress.ts';
import { tooManyRequests } from '../../http/refusals.ts';

const FREE_FAILURES = 5;
/** Behind one router a whole school has one address, and anybody can guess at an account from many addresses. */
const FREE_FAILURES_ALONE = 50;
const LONGEST_WAIT = MINUTE;
/** So long without another one makes up for one failure: behind one address, somebody always mistypes. */
const TIME_FOR_ONE = MINUTE;
const FORGET_AFTER = 15 * MINUTE;
const MAX_EMAIL_LENGTH = 254;

const ALONE = 'alone ';

/**
 * What a failed sign-in counts for: account and address together, and more slowly each alone. A browser that has signed in
 * to the account before has a count of its own, so that it is not held up by anybody else's failures.
 */
export function getLimitKeys(email: string, ip?: string, browserSecret?: string) {
  if (browserSecret) return [`browser ${browserSecret}`];
  // The address is cut, since anybody can send one of any length.
  const account = email.slice(0, MAX_EMAIL_LENGTH);
  const network = getNetwork(ip);
  return [`together ${account} ${network}`, `${ALONE}${account}`, `${ALONE}${network}`];
}

/** Slows the guessing of passwords down. */
export function createSignInLimit() {
  const failures = new Map<string, { count: number; time: number }>();

  function getWait(key: string) {
    const failure = failures.get(key);
    const excess = (failure?.count ?? 0) - (key.startsWith(ALONE) ? FREE_FAILURES_ALONE : FREE_FAILURES);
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

    /** What counts for others too is not forgotten: whoever has an account could otherwise go on guessing at theirs. */
    forget(keys: string[]) {
      for (const key of keys) if (!key.startsWith(ALONE)) failures.delete(key);
    },
  };
}
