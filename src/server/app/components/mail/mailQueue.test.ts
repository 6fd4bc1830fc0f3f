import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { SMTPServer, type SMTPServerOptions } from 'smtp-server';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type EditorsResponse, getEditorsRoute, getShareRoute } from '#common/api/sharingApi.ts';
import { DAY, HOUR, MINUTE } from '#common/utils/timeUtil.ts';
import { getMailedLink, signUpVerified, verifyByLink } from '#server/testing/apiClient.ts';
import { startTestService } from '#server/testing/testService.ts';
import { readMailServer } from './mailServer.ts';

type Received = { to: string; source: string };

let dataDir: string;
let closings: (() => Promise<unknown>)[];
beforeEach(async () => {
  dataDir = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  closings = [];
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(async () => {
  for (const close of closings.reverse()) await close();
  vi.useRealTimers();
  vi.restoreAllMocks();
  await rm(dataDir, { recursive: true });
});

/** A real mail server, with a certificate that nobody has signed. `refuse` names the answer to a receiver. */
async function startMailServer({
  port = 0,
  refuse,
  ...options
}: SMTPServerOptions & { port?: number; refuse?: (to: string) => number | undefined } = {}) {
  const received: Received[] = [];
  const server = new SMTPServer({
    authOptional: true,
    onRcptTo({ address }, _session, done) {
      const responseCode = refuse?.(address);
      done(responseCode ? Object.assign(new Error('Not now'), { responseCode }) : undefined);
    },
    async onData(stream, { envelope }, done) {
      const source = await text(stream);
      received.push({ to: envelope.rcptTo.map(({ address }) => address).join(), source });
      done();
    },
    ...options,
  });
  server.on('error', () => undefined);
  server.listen(port, '127.0.0.1');
  await once(server.server, 'listening');
  const close = () => new Promise<void>((resolve) => server.close(resolve));
  closings.push(close);
  const { port: ownPort } = server.server.address() as AddressInfo;
  return { received, close, port: ownPort, getReceivers: () => received.map(({ to }) => to) };
}

/** What the service says in the log. The test's mail server speaks of its certificate there. */
const getComplaints = () =>
  vi
    .mocked(console.error)
    .mock.calls.map(String)
    .filter((line) => !line.startsWith('WARNING'));

/** Starts over the same data each time. */
async function start(mail?: string) {
  const service = await startTestService({ dataDir, mail });
  let isOpen = true;
  async function close() {
    if (isOpen) await service.close();
    isOpen = false;
  }
  closings.push(close);
  return { ...service, close };
}

const getSetting = (port: number) => `smtp://127.0.0.1:${port}?from=quorvine@example.com`;

it('signs in with any password, and lets no name add a header or a receiver', async () => {
  const password = 'p@ss:w/o#r?d+100%';
  const server = await startMailServer({
    secure: true,
    authOptional: false,
    onAuth: ({ username, password: given }, _session, done) =>
      given === password && username === 'me@example.com' ? done(null, { user: username }) : done(new Error('No')),
  });
  const login = `me@example.com:${password.replace('%', '%25')}`;
  const service = await start(`smtps://${login}@127.0.0.1:${server.port}/?from=quorvine@example.com`);
  const ada = await signUpVerified(service.origin);
  service.stores.users.update(ada.userId, { name: { displayName: 'Ada\r\nBcc: spy@evil.test\r\n\r\n<b>' } });
  await service.request('invite/send', { token: ada.token, body: { emails: ['mira@example.com'] } });

  await vi.waitFor(() => expect(server.getReceivers()).toContain('mira@example.com'));
  const [headers] = server.received.find(({ to }) => to === 'mira@example.com')?.source.split('\r\n\r\n') ?? [];
  expect(headers).toMatch(/^From: Quorvine <quorvine@example\.com>$/m);
  expect(headers).toMatch(/^Subject: Ada Bcc: spy@evil\.test\s+<b> invited you to Quorvine$/m);
  expect(headers).not.toMatch(/^Bcc/m);
});

it('keeps a mail over failures and a new start, and says once what is wrong', async () => {
  const { port, close } = await startMailServer();
  await close();
  const service = await start(getSetting(port));
  const people = [await service.signUp(), await service.signUp()];
  await vi.waitFor(() => expect(getComplaints()).toHaveLength(1));
  await service.close();
  expect(getComplaints()).toEqual([expect.stringMatching(/mails wait: .*ECONNREFUSED/)]);

  const server = await startMailServer({ port });
  vi.setSystemTime(Date.now() + 10 * MINUTE);
  const next = await start(getSetting(port));
  await vi.waitFor(() => expect(server.received).toHaveLength(2));
  await next.close();

  // All are taken, and none goes out twice.
  vi.setSystemTime(Date.now() + HOUR);
  await (await start(getSetting(port))).close();
  expect(server.getReceivers().sort()).toEqual(people.map(({ email }) => email).sort());
});

it('sends all that has waited for the server within minutes after a long outage', async () => {
  const { port, close } = await startMailServer();
  await close();
  const service = await start(getSetting(port));
  const countTries = () => service.stores.db.get<{ sum: number }>('SELECT sum(tries) AS sum FROM mail_queue')?.sum ?? 0;
  const emails: string[] = [];
  for (let round = 1; round <= 7; round++) {
    // Each new mail has the queue try again.
    emails.push((await service.signUp()).email);
    await vi.waitFor(() => expect(countTries()).toBeGreaterThanOrEqual(round));
    await new Promise((resolve) => setTimeout(resolve, 300));
    vi.setSystemTime(Date.now() + 11 * MINUTE);
  }
  const server = await startMailServer({ port });
  await service.signUp();
  await vi.waitFor(() => expect(server.getReceivers()).toEqual(expect.arrayContaining(emails)), 10_000);
  // The mail server, which has come later here, would wait for the lines that the service holds.
  await service.close();
}, 60_000);

it('names what is refused for good, and tries the rest again, more and more seldom', async () => {
  const tries: string[] = [];
  const server = await startMailServer({
    refuse(to) {
      tries.push(to);
      return { 'gone@example.com': 550, 'full@example.com': 452 }[to];
    },
  });
  const service = await start(getSetting(server.port));
  for (const email of ['gone@example.com', 'full@example.com', 'fine@example.com']) await service.signUp({ email });
  const countTries = (email: string) => tries.filter((to) => to === email).length;
  await vi.waitFor(() => expect(server.getReceivers()).toEqual(['fine@example.com']));
  await vi.waitFor(() => expect(countTries('full@example.com')).toBe(1));
  await service.close();

  // After a minute, and then after two.
  for (const [minutes, expected] of [
    [1.1, 2],
    [1.1, 2],
    [1.1, 3],
  ]) {
    vi.setSystemTime(Date.now() + minutes * MINUTE);
    await (await start(getSetting(server.port))).close();
    expect(countTries('full@example.com')).toBe(expected);
  }
  vi.setSystemTime(Date.now() + 4 * DAY);
  await (await start(getSetting(server.port))).close();
  await (await start(getSetting(server.port))).close();

  expect([countTries('gone@example.com'), countTries('full@example.com')]).toEqual([1, 4]);
  expect(getComplaints()).toEqual([
    expect.stringMatching(/to gone@example\.com is given up: .*550/),
    expect.stringMatching(/to full@example\.com is given up: .*452/),
  ]);
});

it('tells whoever has invited somebody at an address that takes no mails', async () => {
  const server = await startMailServer({ refuse: (to) => (to === 'gone@example.com' ? 550 : undefined) });
  const { origin, request, seed } = await start(getSetting(server.port));
  const ann = await signUpVerified(origin);
  const boardId = seed.add('BOARD', ann.homeId, { acl: { [ann.userId]: 31 } });
  const invite = { addNewUserEmails: ['gone@example.com', 'fine@example.com'] };
  expect((await request(getShareRoute(boardId), { ...ann, body: invite })).status).toBe(200);
  await vi.waitFor(async () => {
    const { body } = await request<EditorsResponse>(getEditorsRoute(boardId), ann);
    const unreachable = body.editors.filter(({ isUnreachable }) => isUnreachable);
    expect(unreachable.map(({ userId }) => body.users[userId].email)).toEqual(['gone@example.com']);
  });
});

it('sends nothing from before the setting, no link that is used or over, and nothing to a locked account', async () => {
  const { port, close } = await startMailServer();
  await close();
  const before = await start();
  await before.signUp();
  await before.close();

  const service = await start(getSetting(port));
  const verified = await service.signUp();
  await verifyByLink(await getMailedLink(service.origin, verified.email), verified);
  const forgetful = await signUpVerified(service.origin);
  await service.request('auth/password/reset', { body: { email: forgetful.email } });
  const waiting = await service.signUp();
  service.stores.users.update((await service.signUp()).userId, { isLocked: true });
  await service.close();

  const server = await startMailServer({ port });
  vi.setSystemTime(Date.now() + 2 * HOUR);
  await start(getSetting(port));
  await vi.waitFor(() => expect(server.getReceivers()).toEqual([waiting.email]));
});

it.each([
  ['smtps://me:secret@mail.example.com?from=me@example.com', true, true],
  ['smtp://me:secret@mail.example.com:587?from=me@example.com', false, true],
  ['smtp://mail.example.com?from=me@example.com', false, false],
  ['smtp://me:secret@localhost?from=me@example.com', false, false],
])('%s speaks TLS from the start: %j, and needs a good certificate: %j', (setting, secure, isGuarded) => {
  expect(readMailServer(setting).transport).toMatchObject({
    secure,
    requireTLS: isGuarded,
    tls: { rejectUnauthorized: isGuarded },
  });
});

it.each([
  'mail.example.com',
  'smtps://me:secret@mail.example.com',
  'smtps://me:secret@mail.example.com?from=me',
  'smtps://me:100%secret@mail.example.com?from=me@example.com',
  'https://me:secret@mail.example.com?from=me@example.com',
])('refuses %s, and says what is expected without repeating the password', (mail) => {
  expect(() => readMailServer(mail)).toThrow(/^QUORVINE_MAIL cannot be read(?!.*secret)/);
});
