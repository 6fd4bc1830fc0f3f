/*
 * Tests signing up, in and out over HTTP against a service that is started anew before each test.
 * The requests run through the routes, while the stores behind them are used directly to change or
 * inspect state, such as locking an account midway. Several tests send requests side by side,
 * because the rules for addresses, locks and guesses have to hold across the wait for password
 * hashing.
 */
import { range } from 'es-toolkit';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { BoardsResponse } from '#common/api/elementsApi.ts';
import type { CurrentUserResponse } from '#common/api/usersApi.ts';
import { isElementId } from '#common/uid/idValidator.ts';
import { buildRegistration } from '#server/testing/apiClient.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';

let service: TestService;
beforeEach(async () => {
  service = await startTestService();
});
afterEach(() => {
  vi.useRealTimers();
  return service.close();
});

const logIn = (email: string, password: string) =>
  service.request<{ token: string }>('auth/login', { body: { email, password } });
const getMe = (token?: string) => service.request<CurrentUserResponse>('users/me', { token });

it('gives a new account six root boards of its own and the switches of this build', async () => {
  const { user, token, userId } = await service.signUp({ onboarding: 'made-up', initialEducation: 2048 });
  expect(user).toMatchObject({ onboarding: 'default-onboarding', education: 2048, role: 'USER' });
  expect(user.experiments).toContain('tiptapConversion');
  expect(JSON.stringify(user)).not.toMatch(/hash|horse/i);

  // Picks the ids by the names of their keys: rootBoardId itself and whatever ends in RootId, such
  // as quickNotesRootId. In the address below, the array turns into a list with commas.
  const ids = Object.entries(user).flatMap(([key, id]) => (/^rootBoardId$|RootId$/.test(key) ? [id] : []));
  const { elements } = (await service.request<BoardsResponse>(`elements/boards?ids=${ids}`, { token })).body;
  expect(Object.keys(elements).filter(isElementId)).toHaveLength(6);
  expect(elements[user.quickNotesRootId ?? '']).toMatchObject({
    content: { title: 'Quick notes' },
    meta: { rootBoardType: 'QUICK_NOTES' },
    acl: { [userId]: 31 },
  });
});

it.each([
  ['password', { password: '12345' }],
  ['email', { email: 'nobody' }],
  ['givenName', { givenName: ' ' }],
  ['agreeToTerms', { agreeToTerms: false }],
  ['inviteCode', { inviteCode: 'unknown' }],
])('refuses a sign-up for its %s', async (field, fields) => {
  const { status, body } = await service.request('auth/register', { body: buildRegistration(fields) });
  expect([status, body.error.code, body.error.name]).toEqual([400, 'INVALID', 'ValidationError']);
  // An exact match, so no other field may be reported. The invite code is tested in register
  // itself, after the hashing, and still has to answer in the same form.
  expect(body.error.details).toEqual({ [field]: expect.objectContaining({ message: expect.any(String) }) });
  expect(JSON.stringify(body)).not.toContain('12345');
});

it('gives an address to one of two simultaneous sign-ups, whatever its case', async () => {
  const register = (email: string) => service.request('auth/register', { body: buildRegistration({ email }) });
  const answers = await Promise.all([register('ada@example.com'), register('ADA@example.com')]);
  // Which of the two wins is open, hence the sorting. The loser fails at requireFreeEmail, as no
  // await separates that test from the winner's insert.
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 400]);
});

it('answers an unknown address like a wrong password, and tells of a lock only those who know the password', async () => {
  const { email, password, userId } = await service.signUp();
  service.stores.users.update(userId, { isLocked: true });
  const wrong = await logIn(email, 'wrong');
  expect(wrong.status).toBe(401);
  // Whole bodies are compared, since a different code or message would tell that the address has
  // no account.
  expect((await logIn('nobody@example.com', password)).body).toEqual(wrong.body);
  expect((await logIn(email, password)).body.error.code).toBe('LOCKED');
});

it('starts no session for an account that is locked while the password is being tested', async () => {
  const { email, password, userId } = await service.signUp();
  const { signInLimit, users, sessions } = service.stores;
  // The first turn that is asked for sets the lock instead of testing the limit; later calls run
  // the real method. As login reads the account afresh after the password test, it sees the lock.
  vi.spyOn(signInLimit, 'requireTurn').mockImplementationOnce(() => void users.update(userId, { isLocked: true }));
  const answers = await Promise.all(range(4).map(() => logIn(email, password)));

  expect(answers.map(({ body }) => body.error?.code)).toEqual(Array(4).fill('LOCKED'));
  expect(sessions.getAllOfUser(userId)).toHaveLength(1);
});

it('signs one device out and leaves the other signed in', async () => {
  const { email, password, token } = await service.signUp();
  const other = (await logIn(email.toUpperCase(), password)).body.token;
  const signOut = async () => (await service.request('auth/clear-session', { token })).status;

  // The second call carries a token whose session has ended. clearSession then has nothing to end
  // and answers 200 all the same.
  expect([await signOut(), await signOut()]).toEqual([200, 200]);
  expect([(await getMe(token)).status, (await getMe(other)).status]).toEqual([401, 200]);
});

it('takes no token but a genuine one of a session', async () => {
  const { token, homeId } = await service.signUp();
  const permissionToken = await service.stores.permissionTokens.issue(service.seed.publish(homeId));
  // The payload of a real session under a header that claims no signature, with nothing after the
  // last dot.
  const unsigned = `${Buffer.from('{"alg":"none","typ":"session"}').toString('base64url')}.${token.split('.')[1]}.`;

  for (const wrong of [undefined, 'undefined', unsigned, permissionToken]) {
    expect((await getMe(wrong)).body.error.code).toBe('credentials_required');
  }
  expect((await service.request('elements?ids=', { token: unsigned })).status).toBe(401);
});

it('answers only five guesses, even side by side, and then makes the wait grow', async () => {
  const { email, password } = await service.signUp();
  // Only Date is faked: requests and hashing need real timers to finish.
  vi.useFakeTimers({ toFake: ['Date'] });
  const statusAfter = async (wait: number, guess: string) => {
    vi.advanceTimersByTime(wait);
    return (await logIn(email, guess)).status;
  };

  const statuses = await Promise.all(Array.from({ length: 7 }, () => statusAfter(0, 'guess')));
  // The limit is tested again after each password test, so the five failures counted by then stop
  // the other two.
  expect(statuses.sort()).toEqual([401, 401, 401, 401, 401, 429, 429]);
  expect(await statusAfter(1000, 'guess')).toBe(401);
  // After the sixth failure, 1000 ms no longer suffice, even for the right password, but 2000 ms
  // do. The refused attempt in between does not lengthen the wait, because it ends before
  // countFailure.
  expect(await statusAfter(1000, password)).toBe(429);
  expect(await statusAfter(1000, password)).toBe(200);
});

it('lets a browser in again that has signed in before, whatever others have guessed, but limits it too', async () => {
  const { email, password } = await service.signUp();
  const other = await service.signUp();
  const signIn = async (fields: object, cookie = '') => {
    // The Set-Cookie value is later sent back whole as the Cookie header. The pattern in
    // knownBrowsers stops at the first semicolon, so the attributes do no harm.
    const { status, headers } = await service.request('auth/login', { body: fields, headers: { Cookie: cookie } });
    return { status, cookie: headers.get('set-cookie') ?? '' };
  };
  const first = (await signIn({ email, password })).cookie;
  expect(first).toMatch(/HttpOnly; SameSite=Strict/);
  // The same browser is used for two accounts.
  const { cookie } = await signIn({ email: other.email, password }, first);
  // The newest secret comes first: here that of the second account, then that of the first. The
  // table holds hashes, so the plain secret must not turn up in it.
  const secrets = cookie.match(/=([\w.]+);/)?.[1]?.split('.') ?? [];
  expect(secrets).toHaveLength(2);
  expect(JSON.stringify(service.stores.db.all('SELECT * FROM known_browsers'))).not.toContain(secrets[0]);

  for (const _ of range(6)) await signIn({ email, password: 'guess' });
  expect((await signIn({ email, password })).status).toBe(429);
  // One cookie serves both accounts, because a sign-in replaces the secret of its own account and
  // leaves the other's in place.
  for (const account of [{ email }, { email: other.email }])
    expect((await signIn({ ...account, password }, cookie)).status).toBe(200);

  const again = (await signIn({ email, password }, cookie)).cookie;
  for (const _ of range(5)) await signIn({ email, password: 'guess' }, again);
  expect((await signIn({ email, password }, again)).status).toBe(429);
});

it('answers a guess as long as it lets in', async () => {
  const { email } = await service.signUp();
  // One letter with 2 × 4000 = 8000 combining marks, in turns above and below it, an order that
  // Unicode normalisation has to rearrange. The guess must end as a plain wrong password, not as
  // an error.
  expect((await logIn(email, `a${'\u0301\u0316'.repeat(4000)}`)).status).toBe(401);
});
