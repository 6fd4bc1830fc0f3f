import { groupBy } from 'es-toolkit';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import type { CurrentUserResponse, UsersResponse } from '#common/api/usersApi.ts';
import { COMMUNICATION_PREFERENCES } from '#common/users/userConstants.ts';
import {
  getMailedLink,
  getMailsTo,
  signUpVerified,
  type TestAccount,
  verifyByLink,
} from '#server/testing/apiClient.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';

let service: TestService;
let ada: TestAccount;
beforeEach(async () => {
  service = await startTestService();
  ada = await service.signUp();
});
afterEach(() => service.close());

const getMe = (token = ada.token) => service.request<CurrentUserResponse>('users/me', { token });
const logIn = (email: string) =>
  service.request<{ token: string }>('auth/login', { body: { email, password: ada.password, deviceId: 'phone' } });
const send = (method: string, route: string, body: object) =>
  service.request(route, { method, body, token: ada.token });

describe('the password', () => {
  it.each([
    ['POST', 'auth/password/verify'],
    ['PUT', 'users/me/email'],
    ['DELETE', 'users/me'],
  ])('of somebody else does not open %s %s', async (method, route) => {
    const bob = await service.signUp({ password: 'battery staple' });
    const { status, body } = await send(method, route, { email: bob.email, password: bob.password });

    expect([status, body.error.details?.password?.message]).toEqual([400, 'The password is incorrect.']);
    expect((await getMe()).body.user.email).toBe(ada.email);
  });

  it('cannot be guessed without limit', async () => {
    const verify = async (password: string) => (await send('POST', 'auth/password/verify', { password })).status;
    expect(await verify(ada.password)).toBe(200);
    expect(await Promise.all(Array.from('abcdefg', verify))).toContain(429);
  });
});

describe('a new address', () => {
  const change = (email: string) => send('PUT', 'users/me/email', { email, password: ada.password });

  const askForPassword = (email: string) => service.request('auth/password/reset', { body: { email } });
  const getSubjects = async (email: string) =>
    (await getMailsTo(service.origin, email)).map(({ subject }) => subject).reverse();

  it('leaves a verified one in place until it is verified where its account is logged in, and tells that one', async () => {
    const stranger = await service.signUp();
    const oldLink = await getMailedLink(service.origin, ada.email);
    await verifyByLink(oldLink, ada);
    const phone = (await logIn(ada.email)).body.token;

    await change(' Typo@Example.com ');
    const link = await getMailedLink(service.origin, 'typo@example.com');
    expect([(await getMe(phone)).status, (await logIn('typo@example.com')).status]).toEqual([401, 401]);
    await askForPassword('typo@example.com');
    expect(await getSubjects('typo@example.com')).toEqual(['Please verify your email']);
    expect(await getSubjects(ada.email)).toContainEqual(expect.stringContaining('is being changed'));
    for (const caller of [{}, stranger]) expect((await verifyByLink(link, caller)).status).toBe(403);
    expect((await verifyByLink(oldLink, ada)).status).toBe(200);
    const newEmail = 'typo@example.com';
    expect((await getMe()).body.user).toMatchObject({ email: ada.email, newEmail, isEmailVerified: true });

    await change('new@example.com');
    expect((await verifyByLink(link, ada)).status).toBe(400);
    await verifyByLink(await getMailedLink(service.origin, 'new@example.com'), ada);
    expect((await getMe()).body.user).toMatchObject({
      email: 'new@example.com',
      newEmail: null,
      isEmailVerified: true,
    });
    expect([(await logIn(ada.email)).status, (await logIn('new@example.com')).status]).toEqual([401, 200]);
  });

  it.each([
    ['the present one is entered again', () => change(ada.email)],
    [
      'whoever reads the present one chooses a new password',
      async () => {
        await askForPassword(ada.email);
        const code = (await getMailedLink(service.origin, ada.email)).searchParams.get('code');
        await send('PUT', 'auth/password/change', { email: ada.email, code, password: ada.password });
        ada.token = (await logIn(ada.email)).body.token;
      },
    ],
  ])('is given up when %s', async (_name, giveUp) => {
    await verifyByLink(await getMailedLink(service.origin, ada.email), ada);
    await change('new@example.com');
    const link = await getMailedLink(service.origin, 'new@example.com');
    await giveUp();
    expect((await verifyByLink(link, ada)).status).toBe(400);
    expect((await getMe()).body.user).toMatchObject({ email: ada.email, newEmail: null });
  });

  it('takes the place of one that was never verified at once', async () => {
    await change('new@example.com');
    expect((await getMe()).body.user).toMatchObject({ email: 'new@example.com', isEmailVerified: false });
  });

  it('goes to whoever verifies it first', async () => {
    const bob = await signUpVerified(service.origin);
    const body = { email: 'new@example.com', password: bob.password };
    await service.request('users/me/email', { method: 'PUT', body, token: bob.token });
    const link = await getMailedLink(service.origin, 'new@example.com');
    await service.signUp({ email: 'new@example.com' });
    expect((await verifyByLink(link, bob)).body.error.details).toHaveProperty('email');
  });

  it('must be an address, and free', async () => {
    for (const email of ['', 'nonsense', (await service.signUp()).email]) {
      expect((await change(email)).body.error.details).toHaveProperty('email');
    }
  });
});

it('deletes an account down to its id, and frees the address', async () => {
  await send('DELETE', 'users/me', { password: ada.password });

  expect([(await getMe()).status, (await logIn(ada.email)).status]).toEqual([401, 401]);
  const { users } = (await service.request<UsersResponse>(`users?ids=${ada.userId}`)).body;
  expect(users[ada.userId]).toEqual({ _id: ada.userId });
  expect((await service.signUp({ email: ada.email })).userId).not.toBe(ada.userId);
});

it('leaves a deleted user in no table but those that say what an account did', async () => {
  const { db } = service.stores;
  const columns = db.all<{ table: string; name: string; type: string }>(
    `SELECT t.name AS "table", c.name, c.type FROM sqlite_schema AS t JOIN pragma_table_info(t.name) AS c
     WHERE t.type = 'table' AND t.sql LIKE '%user_id%'`,
  );
  const tables = Object.entries(groupBy(columns, ({ table }) => table));
  for (const [table, fields] of tables) {
    const values = fields.map(({ name, type }) => (name === 'user_id' ? ada.userId : type === 'TEXT' ? '{}' : 1));
    db.run(`INSERT INTO ${table} (${fields.map(({ name }) => name)}) VALUES (${fields.map(() => '?')})`, ...values);
  }

  await send('DELETE', 'users/me', { password: ada.password });

  const left = tables.filter(([table]) => db.get(`SELECT 1 FROM ${table} WHERE user_id = ?`, ada.userId));
  expect(left.map(([table]) => table).sort()).toEqual(['account_activity', 'emissions']);
});

it('takes the mails to a deleted account out of the outbox, but no invitation that is meant for the owner of its address', async () => {
  const [bob, squatter] = [await signUpVerified(service.origin), await service.signUp()];
  await service.request('invite/send', { token: bob.token, body: { emails: ['mira@example.com'] } });
  const mira = await service.signUp({ email: 'mira@example.com' });
  const deleteAccount = ({ token, password }: TestAccount) =>
    service.request('users/me', { method: 'DELETE', token, body: { password } });
  for (const account of [bob, squatter, mira]) await deleteAccount(account);

  const getSubjects = async ({ email }: TestAccount) =>
    (await getMailsTo(service.origin, email)).map(({ subject }) => subject);
  expect([await getSubjects(bob), await getSubjects(squatter)]).toEqual([[], []]);
  expect(await getSubjects(mira)).toEqual(['Ada Tester invited you to Quorvine']);
});

it('unsubscribes only by a link for that address and category, or as that user', async () => {
  const { MENTIONS, REMINDERS, COMMENTS, ASSIGNMENTS } = COMMUNICATION_PREFERENCES;
  const bob = await service.signUp();
  const sign = (email: string, category: number) =>
    new URL(service.stores.unsubscribeLinks.getPath(email, category), service.origin).searchParams.get('signature');
  const unsubscribe = async (unsubscribeType: number, signature: string | null, token?: string) => {
    const body = { email: ada.email, unsubscribeType, signature };
    return (await service.request('users/email/preferences', { method: 'PUT', body, token })).status;
  };

  expect([
    await unsubscribe(COMMENTS, null, bob.token),
    await unsubscribe(COMMENTS, sign(bob.email, COMMENTS)),
    await unsubscribe(COMMENTS, sign(ada.email, MENTIONS)),
    await unsubscribe(-1, null, ada.token),
    await unsubscribe(MENTIONS, sign(ada.email, MENTIONS), 'an ended token'),
    await unsubscribe(REMINDERS, null, ada.token),
  ]).toEqual([403, 403, 403, 400, 200, 200]);

  const before = ada.user.settings;
  const emailPreferences = (before?.emailPreferences ?? 0) - MENTIONS - REMINDERS;
  // Mail programs post a form to the link itself. Following it only shows a page.
  const link = service.origin + service.stores.unsubscribeLinks.getPath(ada.email, ASSIGNMENTS);
  const post = async (url: string, body: BodyInit) => (await fetch(url, { method: 'POST', body })).status;
  const form = { 'List-Unsubscribe': 'One-Click' };
  await fetch(link);
  expect((await getMe()).body.user.settings).toEqual({ ...before, emailPreferences });
  expect(await post(link.replace('signature=', 'signature=x'), new URLSearchParams(form))).toBe(403);
  const multipart = new FormData();
  multipart.set('List-Unsubscribe', 'One-Click');
  for (const body of [multipart, new URLSearchParams(form)]) expect(await post(link, body)).toBe(200);

  expect((await getMe()).body.user.settings).toEqual({ ...before, emailPreferences: emailPreferences - ASSIGNMENTS });
});
