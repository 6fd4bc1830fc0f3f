import { range } from 'es-toolkit';
import { afterEach, expect, it, vi } from 'vitest';
import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { isPasswordRight } from './passwords.ts';
import { createSignInLimit, getLimitKeys } from './signInLimit.ts';

afterEach(() => vi.useRealTimers());

const SCHOOL = '192.0.2.1';

it('lets people in from an address at which others mistype, but not without end', () => {
  const limit = createSignInLimit();
  const mistype = (count: number) => {
    for (let at = 0; at < count; at++) limit.countFailure(getLimitKeys(`pupil${at}@example.com`, SCHOOL));
  };
  const signIn = () => limit.requireTurn(getLimitKeys('teacher@example.com', SCHOOL));

  mistype(249);
  expect(signIn).not.toThrow();
  mistype(1);
  expect(signIn).toThrow('Too many failed attempts. Try again in 10 seconds.');
});

it('has nobody wait when a whole school signs in within five minutes', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const limit = createSignInLimit();
  for (const at of range(240)) {
    vi.advanceTimersByTime((5 * MINUTE) / 240);
    const keys = getLimitKeys(`pupil${at}@example.com`, SCHOOL);
    if (at % 4 === 0) limit.countFailure(keys);
    expect(() => limit.requireTurn(keys)).not.toThrow();
  }
});

it('lets others in every few seconds while somebody at their address goes on guessing', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const limit = createSignInLimit();
  const guess = (at: number) => limit.countFailure(getLimitKeys(`pupil${at}@example.com`, SCHOOL));
  const signIn = () => limit.requireTurn(getLimitKeys('teacher@example.com', SCHOOL));
  for (const at of range(250)) guess(at);
  for (const at of range(20)) {
    expect(signIn).toThrow('Try again in 10 seconds');
    vi.advanceTimersByTime(10 * SECOND);
    expect(signIn).not.toThrow();
    guess(at);
  }
});

it('does not add up what people at one address mistype all day', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const limit = createSignInLimit();
  for (const at of range(200)) {
    vi.advanceTimersByTime(2 * MINUTE);
    limit.countFailure(getLimitKeys(`pupil${at}@example.com`, SCHOOL));
  }
  expect(() => limit.requireTurn(getLimitKeys('teacher@example.com', SCHOOL))).not.toThrow();
});

it('keeps nobody out for what somebody elsewhere guesses, until that comes from many addresses', () => {
  const limit = createSignInLimit();
  const guess = (ip: string) => limit.countFailure(getLimitKeys('ada@example.com', ip));
  const signIn = (ip: string, secret?: string) => () => limit.requireTurn(getLimitKeys('ada@example.com', ip, secret));

  for (const _ of range(6)) guess('198.51.100.7');
  expect(signIn('198.51.100.7')).toThrow('Too many');
  expect(signIn(SCHOOL)).not.toThrow();
  for (const at of range(60)) guess(`198.51.100.${at}`);
  expect(signIn(SCHOOL)).toThrow('Too many');
  expect(signIn(SCHOOL, 'known')).not.toThrow();
});

it('goes on counting for everybody else when somebody signs in', () => {
  const limit = createSignInLimit();
  for (const at of range(250)) limit.countFailure(getLimitKeys(`pupil${at}@example.com`, SCHOOL));
  limit.forget(getLimitKeys('guesser@example.com', SCHOOL));
  expect(() => limit.requireTurn(getLimitKeys('teacher@example.com', SCHOOL))).toThrow('Too many');
});

it('counts all the IPv6 addresses of one line together', () => {
  const limit = createSignInLimit();
  for (const at of range(250)) limit.countFailure(getLimitKeys(`pupil${at}@example.com`, `2001:db8:1:2::${at}`));
  const signIn = (ip: string) => () => limit.requireTurn(getLimitKeys('ada@example.com', ip));
  expect(signIn('2001:db8:1:2:a:b:c:d')).toThrow('Too many');
  expect(signIn('2001:db8:1:3::1')).not.toThrow();
});

it('counts the lines of one home together, too, and lets them mistype more often', () => {
  const limit = createSignInLimit();
  const mistype = (from: number, to: number) => {
    for (const at of range(from, to))
      limit.countFailure(
        getLimitKeys(`pupil${at}@example.com`, `2001:db8:1:1${(at % 256).toString(16).padStart(2, '0')}::1`),
      );
  };
  const signIn = (ip: string) => () => limit.requireTurn(getLimitKeys('ada@example.com', ip));
  mistype(0, 900);
  expect(signIn('2001:db8:1:1ff::1')).not.toThrow();
  mistype(900, 1000);
  expect(signIn('2001:db8:1:1ff::1')).toThrow('Too many');
  expect(signIn('2001:db8:1:2ff::1')).not.toThrow();
});

it('has nobody wait for a thousand guesses that are sent at once', async () => {
  const limit = createSignInLimit();
  const keys = getLimitKeys('pupil@example.com', SCHOOL);
  let count = 0;
  const guess = async () => {
    await isPasswordRight('guess', undefined, {
      network: SCHOOL,
      account: 'pupil@example.com',
      requireTurn() {
        limit.requireTurn(keys);
        count += 1;
      },
    });
    limit.countFailure(keys);
  };
  await Promise.allSettled(range(1000).map(guess));
  expect(count).toBeLessThan(8);
});
