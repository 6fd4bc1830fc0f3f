import { get } from 'node:http';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { HOUR, MINUTE } from '#common/utils/timeUtil.ts';
import { getMailedLink, getMailsTo, type TestAccount } from '../../../testing/apiClient.ts';
import { startTestService, type TestService } from '../../../testing/testService.ts';
import { connectSocket } from '../../../testing/testSocket.ts';

let service: TestService;
let ada: TestAccount;
beforeEach(async () => {
  service = await startTestService();
  ada = await service.signUp({ deviceId: 'laptop' });
  vi.useFakeTimers({ toFake: ['Date'] });
});
afterEach(() => {
  vi.useRealTimers();
  return service.close();
});

const getMailedCode = async () => (await getMailedLink(service.origin, ada.email)).searchParams.get('code') ?? '';
const follow = async (url: URL | string) =>
  (await fetch(new URL(url, service.origin), { redirect: 'manual' })).headers.get('location');
const connect = () => connectSocket(service.origin, ada, [`${ada.userId}-PERSONAL`]);

describe('password reset', () => {
  const askFor = (email: string) => service.request('auth/password/reset', { body: { email } });
  const askForCode = () => askFor(ada.email).then(getMailedCode);
  const change = (code: string, fields = {}) =>
    service.request('auth/password/change', {
      method: 'PUT',
      body: { email: ada.email, code, password: 'new horse', ...fields },
    });
  const logIn = async (password: string) =>
    (await service.request('auth/login', { body: { email: ada.email, password } })).status;

  it('answers every address alike, and mails a known one once a minute', async () => {
    const answers = [
      await askFor('nobody@example.com'),
      await askFor(ada.email.toUpperCase()),
      await askFor(ada.email),
    ];
    expect(answers.map(({ status, body }) => [status, body])).toEqual(Array(3).fill([200, {}]));
    const { mails } = (await service.request<{ mails: { subject: string }[] }>('outbox')).body;
    expect(mails.filter(({ subject }) => subject.startsWith('Reset'))).toHaveLength(1);
  });

  it('ends every session, tells its windows, and leaves entries of it', async () => {
    const { socket, take } = await connect();
    const closed = new Promise((resolve) => socket.on('disconnect', resolve));
    await change(await askForCode());
    await closed;

    expect(await take()).toContainEqual(expect.objectContaining({ type: 'LOGOUT', deviceId: 'laptop', remote: true }));
    expect((await service.request('users/me', ada)).status).toBe(401);
    await expect(connect()).rejects.toThrow();
    expect([await logIn(ada.password), await logIn('new horse')]).toEqual([401, 200]);

    const entries = service.stores.db.all<{ type: string }>('SELECT activity_type AS type FROM account_activity');
    expect(entries.map(({ type }) => type)).toEqual(['REGISTER', 'PASSWORD_CHANGE', 'LOGOUT', 'LOGIN']);
  });

  it('takes a code once, even side by side, and ends the earlier ones with it', async () => {
    const earlier = await askForCode();
    vi.advanceTimersByTime(MINUTE + 1);
    const code = await askForCode();

    const answers = await Promise.all([change(code), change(code)]);
    expect(answers.map(({ status }) => status).sort()).toEqual([200, 400]);
    expect((await change(earlier)).status).toBe(400);
  });

  it("takes no code of another kind, none for another's account, and none after an hour", async () => {
    const verificationCode = await getMailedCode();
    const code = await askForCode();
    const victim = await service.signUp();

    expect((await change(verificationCode)).status).toBe(400);
    expect((await change(code, { email: victim.email })).status).toBe(400);
    expect((await change(code, { code: { $ne: null } })).status).toBe(400);
    expect((await change(code, { password: '12345' })).body.error.details).toHaveProperty('password.message');
    expect((await service.request('auth/password/code/..%2F..%2Fusers%2Fme', ada)).status).toBe(400);
    expect((await service.request(`auth/password/code/${code}`)).body).toEqual({ email: ada.email });

    vi.advanceTimersByTime(HOUR + 1);
    expect((await change(code)).status).toBe(410);
    expect(await logIn(ada.password)).toBe(200);
  });
});

describe('verification', () => {
  it('verifies by the link, as often as it is followed, and tells the open windows', async () => {
    const { socket, take } = await connect();
    const link = await getMailedLink(service.origin, ada.email);

    expect([await follow(link), await follow(link)]).toEqual(Array(2).fill('/verification-success'));
    expect((await take())[0]).toMatchObject({ type: 'USER_UPDATE', changes: { isEmailVerified: true } });
    expect(service.stores.users.get(ada.userId)?.isEmailVerified).toBe(true);
    socket.close();
  });

  it('says why a link fails, and verifies no address but the one that it was sent to', async () => {
    const link = await getMailedLink(service.origin, ada.email);
    expect(await follow(link.pathname)).toBe('/verification-failure?errorCode=1');
    expect(await follow(`${link.pathname}?code=wrong`)).toBe('/verification-failure?errorCode=2');

    service.stores.users.update(ada.userId, { email: 'another@example.com' });
    expect(await follow(link)).toBe('/verification-failure?errorCode=2');

    service.stores.users.remove(ada.userId);
    expect(await follow(link)).toBe(`/verification-failure?errorCode=3&email=${encodeURIComponent(ada.email)}`);
  });

  it('sends the mail again after a minute', async () => {
    const resend = async () => (await service.request('auth/email/request-verification', ada)).status;
    expect(await resend()).toBe(429);
    vi.advanceTimersByTime(MINUTE + 1);
    expect([await resend(), await resend()]).toEqual([200, 429]);
    expect(await getMailsTo(service.origin, ada.email)).toHaveLength(2);
  });
});

it('redirects to no foreign address', async () => {
  const { origin } = service;
  const returnTo = (url: string) => follow(`/api/auth/google/authorisation-redirect?origin=${encodeURIComponent(url)}`);

  for (const foreign of ['https://evil.test/', '//evil.test', `${origin}@evil.test/`, `${origin}0/`, 'javascript:1']) {
    expect(await returnTo(foreign)).toBe('/');
  }
  expect(await returnTo(`${origin}/board?p=1`)).toBe(`${origin}/board?p=1`);
  expect(await follow('/api/auth/social/apple?origin=//evil.test')).toBe('/login?error=unavailable&provider=Apple');
});

describe.each(['/outbox', '/api/outbox'])('%s', (path) => {
  const getStatus = (origin: string, headers = {}) =>
    new Promise((resolve) => get(origin + path, { headers }, (response) => resolve(response.resume().statusCode)));

  it('is closed to other sites, to proxies and to foreign names for this machine', async () => {
    const response = await fetch(service.origin + path);
    expect(await response.text()).toContain(await getMailedCode());
    expect(response.headers.get('access-control-allow-origin')).toBeNull();

    for (const headers of [{ host: 'evil.test' }, { 'x-forwarded-for': '127.0.0.1' }, { forwarded: 'for=x' }]) {
      expect(await getStatus(service.origin, headers)).toBe(404);
    }
  });

  it.each([{ isOutboxOn: false }, { host: '0.0.0.0' }])('is absent with %j', async (settings) => {
    const other = await startTestService(settings);
    expect(await getStatus(`http://127.0.0.1:${new URL(other.origin).port}`)).toBe(404);
    await other.close();
  });
});
