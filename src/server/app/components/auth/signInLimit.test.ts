import { expect, it } from 'vitest';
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
