/*
 * Tests what the codes in mailed links can do, where redirects may lead, and who can read the
 * outbox in which the mails land. Each test gets its own service with one signed-up account. The
 * helpers take a code out of the account's mail and send it back as a browser would. Pauses and
 * lifetimes are judged by the date, which the tests move by hand.
 */
import { readFile, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { OutboxResponse } from '#common/api/mailApi.ts';
import { HOUR, MINUTE } from '#common/utils/timeUtil.ts';
import { getMailedLink, getMailsTo, getOutboxKey, type TestAccount, verifyByLink } from '#server/testing/apiClient.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { readOutboxKey } from '../mail/outboxKey.ts';

let service: TestService;
let ada: TestAccount;
beforeEach(async () => {
  service = await startTestService();
  ada = await service.signUp({ deviceId: 'laptop' });
  // From here the date stands still until a test advances it, just after the mail of the sign-up
  // went out. Sockets and hashing keep their real timers.
  vi.useFakeTimers({ toFake: ['Date'] });
});
afterEach(() => {
  vi.useRealTimers();
  return service.close();
});

/**
 * The tests count on the newest mail here: after the sign-up that is the verification, after
 * askFor the reset. Whoever needs both codes has to read the first before asking for the second.
 */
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
    const token = getOutboxKey(service.origin);
    const { mails } = (await service.request<OutboxResponse>('outbox', { token })).body;
    // The date has not moved, so the third request falls into the pause that the second began. The
    // mail of the sign-up lies here too, hence the filter.
    expect(mails.filter(({ subject }) => subject.startsWith('Reset'))).toHaveLength(1);
  });

  it('mails an address ten links in a day, and then one an hour', async () => {
    const countLinks = async () =>
      (await getMailsTo(service.origin, ada.email)).filter(({ subject }) => subject.startsWith('Reset')).length;
    for (let minute = 0; minute < 130; minute++) {
      await askFor(ada.email);
      vi.advanceTimersByTime(MINUTE + 1);
    }
    // Steps 0 to 9 give ten mails. From then on the pause is an hour, which takes 60 steps of a
    // minute and a millisecond, so the next mails come at steps 69 and 129: 10 + 2 = 12.
    expect(await countLinks()).toBe(12);
    vi.advanceTimersByTime(24 * HOUR);
    for (let count = 0; count < 2; count++) {
      await askFor(ada.email);
      vi.advanceTimersByTime(MINUTE + 1);
    }
    // The mails from before are now more than a day old and no longer count, so the pause is a
    // minute again and both requests give a mail: 12 + 2 = 14.
    expect(await countLinks()).toBe(14);
  });

  it('ends every session, tells its windows, and leaves entries of it', async () => {
    const { socket, take } = await connect();
    // Has to listen before the password changes, or the disconnect could be missed and the test
    // would wait in vain.
    const closed = new Promise((resolve) => socket.on('disconnect', resolve));
    await change(await askForCode());
    await closed;

    expect(await take()).toContainEqual(expect.objectContaining({ type: 'LOGOUT', deviceId: 'laptop', remote: true }));
    expect((await service.request('users/me', ada)).status).toBe(401);
    await expect(connect()).rejects.toThrow();
    expect([await logIn(ada.password), await logIn('new horse')]).toEqual([401, 200]);

    expect((await getMailsTo(service.origin, ada.email))[0]?.subject).toBe('Your Quorvine password was changed');
    const entries = service.stores.db.all<{ type: string }>('SELECT activity_type AS type FROM account_activity');
    // LOGOUT belongs to the session of the sign-up, LOGIN to the sign-in with the new password.
    // The refused one with the old password leaves no entry.
    expect(entries.map(({ type }) => type)).toEqual(['REGISTER', 'PASSWORD_CHANGE', 'LOGOUT', 'LOGIN']);
  });

  it('takes a code once, even side by side, and ends the earlier ones with it', async () => {
    const earlier = await askForCode();
    // Within the minute no second mail would go out, and askForCode would read the earlier code
    // again.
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
    // An object where a text belongs must be refused like a wrong code, not reach the look-up as a
    // condition.
    expect((await change(code, { code: { $ne: null } })).status).toBe(400);
    expect((await change(code, { password: '12345' })).body.error.details).toHaveProperty('password.message');
    // The encoded slashes keep this a single path segment, so it arrives as a code. It must not
    // lead to users/me, which the token sent along would open.
    expect((await service.request('auth/password/code/..%2F..%2Fusers%2Fme', ada)).status).toBe(400);
    // The code is still open after the refusals above. In particular, a new password that is too
    // short does not use it up.
    expect((await service.request(`auth/password/code/${code}`)).body).toEqual({ email: ada.email });

    vi.advanceTimersByTime(HOUR + 1);
    // 410 and not 400: the store keeps a reset code for 30 days, so after its hour it is still
    // found and can be called expired.
    expect((await change(code)).status).toBe(410);
    expect(await logIn(ada.password)).toBe(200);
  });
});

describe('verification', () => {
  const isVerified = () => service.stores.users.get(ada.userId)?.isEmailVerified;

  it('verifies by the button behind the link, not by the link, and tells the open windows', async () => {
    const { socket, take } = await connect();
    const link = await getMailedLink(service.origin, ada.email);
    expect(await follow(link)).toBe(`/verify-email${link.search}`);
    expect(isVerified()).toBe(false);

    // Pressing the button a second time is no failure, although the address is verified by then.
    expect([await verifyByLink(link, ada), await verifyByLink(link, ada)]).toMatchObject([
      { status: 200 },
      { status: 200 },
    ]);
    expect((await take())[0]).toMatchObject({ type: 'USER_UPDATE', changes: { isEmailVerified: true } });
    expect(isVerified()).toBe(true);
    socket.close();
  });

  it('says why a link fails, and verifies no address but the one that it was sent to', async () => {
    const link = await getMailedLink(service.origin, ada.email);
    expect(await follow(link.pathname)).toBe('/verification-failure?errorCode=1');
    expect(await follow(`${link.pathname}?code=wrong`)).toBe('/verification-failure?errorCode=2');

    service.stores.users.update(ada.userId, { email: 'another@example.com' });
    // The code still exists, but it was issued for the old address, which is no longer the one
    // that the user has yet to prove.
    expect(await follow(link)).toBe('/verification-failure?errorCode=2');
    expect((await verifyByLink(link, ada)).status).toBe(400);
    expect(isVerified()).toBe(false);

    // Takes away the user's record and leaves the row of the code, from which the redirect can
    // still name the address.
    service.stores.users.remove(ada.userId);
    expect(await follow(link)).toBe(`/verification-failure?errorCode=3&email=${encodeURIComponent(ada.email)}`);
    expect((await verifyByLink(link, ada)).status).toBe(400);
  });

  it('sends the mail again after a minute', async () => {
    const resend = async () => (await service.request('auth/email/request-verification', ada)).status;
    // The mail of the sign-up starts the pause, so even the first request comes too soon.
    expect(await resend()).toBe(429);
    vi.advanceTimersByTime(MINUTE + 1);
    expect([await resend(), await resend()]).toEqual([200, 429]);
    expect(await getMailsTo(service.origin, ada.email)).toHaveLength(2);
  });
});

it('redirects to no foreign address', async () => {
  const { origin } = service;
  const returnTo = (url: string) => follow(`/api/auth/google/authorisation-redirect?origin=${encodeURIComponent(url)}`);

  // The third and fourth begin with the service's own origin, so comparing beginnings would not
  // do: what stands before an @ is user info, which makes evil.test the host, and an added digit
  // makes another origin.
  for (const foreign of ['https://evil.test/', '//evil.test', `${origin}@evil.test/`, `${origin}0/`, 'javascript:1']) {
    expect(await returnTo(foreign)).toBe('/');
  }
  expect(await returnTo(`${origin}/board?p=1`)).toBe(`${origin}/board?p=1`);
  expect(await follow('/api/auth/social/apple?origin=//evil.test')).toBe('/login?error=unavailable&provider=Apple');
});

describe('the outbox', () => {
  const open = (path: string, headers = {}) => fetch(service.origin + path, { headers, redirect: 'manual' });

  it('opens to nobody without its key, wherever they seem to come from', async () => {
    // The session token of a signed-in user is no key either, nor is an empty value or a parameter
    // given twice.
    const wrong = [{}, { authorization: `Bearer ${ada.token}` }, { authorization: 'Bearer ' }, { cookie: 'outbox=' }];
    for (const path of ['/outbox', '/outbox?key=', '/outbox?key=a&key=b', '/api/outbox']) {
      for (const headers of wrong) {
        const response = await open(path, headers);
        expect([path, response.status]).toEqual([path, 401]);
        expect(await response.text()).not.toContain(ada.email);
      }
    }
  });

  it('takes its key from the address into a cookie that no other page and no script gets', async () => {
    const key = await readFile(join(service.settings.dataDir, 'outbox-key'), 'utf8');
    // The mask drops the bits for the file type. What remains lets the owner read and write, and
    // nobody else.
    expect((await stat(join(service.settings.dataDir, 'outbox-key'))).mode & 0o777).toBe(0o600);

    const response = await open(`/outbox?key=${key}`);
    const place = response.headers.get('location') ?? '';
    expect([response.status, place]).toEqual([303, expect.stringMatching(/^\/outbox\/[\w-]{43}$/)]);
    const [cookie, ...attributes] = response.headers.get('set-cookie')?.split('; ') ?? [];
    // Browsers send cookies to every port, but this one only to whoever knows the place.
    expect(attributes).toEqual(expect.arrayContaining([`Path=${place}`, 'HttpOnly', 'SameSite=Strict']));

    // fetch keeps no cookies, so the test sends it by hand, behind another one to show that it is
    // found among several.
    const page = await open(place, { cookie: `other=1; ${cookie}` });
    expect(await page.text()).toContain(await getMailedCode());
    expect(page.headers.get('access-control-allow-origin')).toBeNull();
  });

  it('gives up a key that lies in cookies which every port gets', async () => {
    const { dataDir } = service.settings;
    const exposed = 'k'.repeat(32);
    await writeFile(join(dataDir, 'outbox-key'), exposed);
    const key = readOutboxKey(dataDir);
    // The first reading must replace the key in the file, and the second must find the
    // replacement. A new key at each reading would lock out whoever holds the last one.
    expect([key === exposed, readOutboxKey(dataDir)]).toEqual([false, key]);
  });

  it('is absent when it is switched off', async () => {
    const other = await startTestService({ isOutboxOn: false });
    const headers = { authorization: `Bearer ${await readFile(join(other.settings.dataDir, 'outbox-key'), 'utf8')}` };
    for (const path of ['/outbox', '/api/outbox']) {
      // The right key is sent, so 404 shows that the outbox itself is gone; a mere refusal would
      // be 401.
      expect((await fetch(other.origin + path, { headers })).status).toBe(404);
    }
    // afterEach closes just the service that beforeEach has started.
    await other.close();
  });
});
