import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { getNetwork } from '../../http/callerAddress.ts';
import { tooManyRequests } from '../../http/refusals.ts';
import { createUsage } from '../../usage.ts';

const FREE_FAILURES = 5;
/** Anybody can guess at an account from many addresses. */
const FREE_FAILURES_OF_ACCOUNT = 50;
const LONGEST_WAIT = MINUTE;
/** So long without another one makes up for one failure. */
const TIME_FOR_ONE = MINUTE;

/** Behind one router a whole school has one address, signs in within minutes, and somebody always mistypes. */
const FREE_FAILURES_OF_NETWORK = 250;
const TIME_FOR_ONE_OF_NETWORK = 10 * SECOND;

const MAX_EMAIL_LENGTH = 254;

const ACCOUNT = 'account ';
const NETWORK = 'network ';

/**
 * What a failed sign-in counts for: account and address together, and more slowly each alone. A browser that has signed in
 * to the account before has a count of its own, so that it is not held up by anybody else's failures.
 */
export function getLimitKeys(email: string, ip?: string, browserSecret?: string) {
  if (browserSecret) return [`browser ${browserSecret}`];
  // The address is cut, since anybody can send one of any length.
  const account = email.slice(0, MAX_EMAIL_LENGTH);
  const network = getNetwork(ip);
  return [`together ${account} ${network}`, `${ACCOUNT}${account}`, `${NETWORK}${network}`];
}

/** Slows the guessing of passwords down. */
export function createSignInLimit() {
  const failures = createUsage(1, TIME_FOR_ONE);
  const networkFailures = createUsage(1, TIME_FOR_ONE_OF_NETWORK);

  function getWait(key: string) {
    // A further failure never makes this wait longer: those of others would keep a whole school out.
    if (key.startsWith(NETWORK))
      return networkFailures.get(key).amount < FREE_FAILURES_OF_NETWORK ? 0 : TIME_FOR_ONE_OF_NETWORK;

    const { amount, last } = failures.get(key);
    const excess = Math.floor(amount) - (key.startsWith(ACCOUNT) ? FREE_FAILURES_OF_ACCOUNT : FREE_FAILURES);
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
      for (const key of keys) (key.startsWith(NETWORK) ? networkFailures : failures).add(key, 1);
    },

    /** What counts for others too is not forgotten: whoever has an account could otherwise go on guessing at theirs. */
    forget(keys: string[]) {
      for (const key of keys) if (!key.startsWith(ACCOUNT) && !key.startsWith(NETWORK)) failures.forget(key);
    },
  };
}
