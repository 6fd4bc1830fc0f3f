import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { getNetwork } from '../../http/callerAddress.ts';
import { tooManyRequests } from '../../http/refusals.ts';
import { createUsage } from '../../usage.ts';

const FREE_FAILURES = 5;
/** Behind one router a whole school has one address, and anybody can guess at an account from many addresses. */
const FREE_FAILURES_ALONE = 50;
const LONGEST_WAIT = MINUTE;
/** So long without another one makes up for one failure: behind one address, somebody always mistypes. */
const TIME_FOR_ONE = MINUTE;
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
  const failures = createUsage(1, TIME_FOR_ONE);

  function getWait(key: string) {
    const { amount, last } = failures.get(key);
    const excess = Math.floor(amount) - (key.startsWith(ALONE) ? FREE_FAILURES_ALONE : FREE_FAILURES);
    return excess < 0 ? 0 : last + Math.min(SECOND * 2 ** excess, LONGEST_WAIT) - Date.now();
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
      for (const key of keys) failures.add(key, 1);
    },

    /** What counts for others too is not forgotten: whoever has an account could otherwise go on guessing at theirs. */
    forget(keys: string[]) {
      for (const key of keys) if (!key.startsWith(ALONE)) failures.forget(key);
    },
  };
}
