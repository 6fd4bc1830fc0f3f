import { range } from 'es-toolkit';
import { expect, it } from 'vitest';
import { isPasswordRight } from './passwords.ts';
import { createSignInLimit, getAccountKey, getAddressKey } from './signInLimit.ts';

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
