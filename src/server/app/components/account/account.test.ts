import { groupBy } from 'es-toolkit';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import type { CurrentUserResponse, UsersResponse } from '#common/api/usersApi.ts';
import { COMMUNICATION_PREFERENCES } from '#common/users/userConstants.ts';
import { getMailedLink, type TestAccount, verifyByLink } from '#server/testing/apiClient.ts';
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

  it('is unverified until its own link is followed, and signs the other devices out', async () => {
    const oldLink = await getMailedLink(service.origin, ada.email);
    await verifyByLink(oldLink);
    const phone = (await logIn(ada.email)).body.token;

    await change(' New@Example.com ');
    await verifyByLink(oldLink);
    expect((await getMe()).body.user).toMatchObject({ email: 'new@example.com', isEmailVerified: false });
    expect([(await getMe(phone)).status, (await logIn(ada.email)).status]).toEqual([401, 401]);

    await verifyByLink(await getMailedLink(service.origin, 'new@example.com'));
    expect((await getMe()).body.user.isEmailVerified).toBe(true);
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

it('leaves a deleted user in no table but those that say what an account did and which mails it got', async () => {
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
  expect(left.map(([table]) => table).sort()).toEqual(['account_activity', 'account_codes', 'emissions']);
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
