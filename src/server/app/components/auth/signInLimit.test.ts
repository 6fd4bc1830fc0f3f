import { range } from 'es-toolkit';
import { afterEach, expect, it, vi } from 'vitest';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { isPasswordRight } from './passwords.ts';
import { createSignInLimit, getAccountKey, getAddressKey } from './signInLimit.ts';

afterEach(() => vi.useRealTimers());

it('lets people in from an address at which others mistype, but not without end', () => {
  const limit = createSignInLimit();
  const address = getAddressKey('192.0.2.1');
  const mistype = (count: number) => {
    for (let at = 0; at < count; at++) limit.countFailure([getAccountKey(`pupil${at}@example.com`), address]);
  };
  const signIn = () => limit.requireTurn([getAccountKey('teacher@example.com'), address]);

  mistype(20);
  expect(signIn).not.toThrow();
  mistype(40);
  expect(signIn).toThrow('Too many failed attempts');
});

it('does not add up what people at one address mistype all day', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const limit = createSignInLimit();
  const address = getAddressKey('192.0.2.1');
  for (const _ of range(200)) {
    vi.advanceTimersByTime(2 * MINUTE);
    limit.countFailure([address]);
  }
  expect(() => limit.requireTurn([address])).not.toThrow();
});

it('has nobody wait for a thousand guesses that are sent at once', async () => {
  const limit = createSignInLimit();
  const keys = [getAccountKey('pupil@example.com')];
  let count = 0;
  const guess = async () => {
    await isPasswordRight('guess', undefined, () => {
      limit.requireTurn(keys);
      count += 1;
    });
    limit.countFailure(keys);
  };
  await Promise.allSettled(range(1000).map(guess));
  expect(count).toBeLessThan(8);
});
