import { once } from 'node:events';
import { chmod, mkdir, mkdtemp, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { connect, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, vi } from 'vitest';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { hashPassword } from './app/components/auth/passwords.ts';
import { openStores } from './app/serviceContext.ts';
import { buildRegistration } from './testing/apiClient.ts';
import { hashAtFullCost } from './testing/hashAtFullCost.ts';
import { createPng } from './testing/sampleFiles.ts';
import { it } from './testing/sharedBoard.ts';
import { connectSocket } from './testing/testSocket.ts';

hashAtFullCost();

/** Sends the beginning of a request over a bare line, and answers the first that comes back. */
async function begin(origin: string, path: string, headers: string) {
  const { hostname, port } = new URL(origin);
  const line = connect(Number(port), hostname);
  line.write(`POST ${path} HTTP/1.1\r\nHost: ${hostname}\r\n${headers}\r\n\r\n1\r\n{`);
  const [answer] = await once(line, 'data');
  line.destroy();
  return Number(String(answer).split(' ')[1]);
}

it.for([
  ['/api/auth/login', 'Content-Type: application/json\r\nContent-Length: 60000000', 413],
  ['/api/auth/login', 'Content-Type: application/json\r\nTransfer-Encoding: chunked', 411],
  ['/nowhere', 'Content-Type: application/json\r\nContent-Length: 60000000', 413],
  ['/api/auth/login', 'Content-Type: text/plain\r\nContent-Length: 60000000', 413],
  ['/media/image', 'Content-Type: multipart/form-data; boundary=a\r\nContent-Length: 60000000', 401],
] as const)('waits for nothing large that a stranger sends to %s as %s', async ([path, headers, status], { scene }) => {
  expect(await begin(scene.origin, path, headers)).toBe(status);
});

it('lets one person send no more at once than fits into the memory', async ({ scene }) => {
  const type = 'Content-Type: application/json\r\nContent-Length: 60000000';
  const headers = `Authorization: Bearer ${scene.ann.token}\r\n${type}`;
  const answers = Array.from({ length: 5 }, () => begin(scene.origin, '/api/auth/password/verify', headers));
  expect(await Promise.race(answers)).toBe(429);
  // The others are cut off at the end, without an answer.
  for (const answer of answers) answer.catch(() => {});
});

it('lets one person begin no more messages at once than fit into the memory', async ({ scene }) => {
  const { ann, bob, origin } = scene;
  const { hostname, port } = new URL(origin);
  const handshake = [
    `GET /socket.io/?EIO=4&transport=websocket&userId=${ann.userId} HTTP/1.1`,
    ...[`Host: ${hostname}`, 'Connection: Upgrade', 'Upgrade: websocket', 'Sec-WebSocket-Version: 13'],
    `Sec-WebSocket-Key: ${'A'.repeat(22)}==`,
  ];
  /** A text message of the web socket protocol, or its beginning. */
  function writeMessage(line: Socket, text: string, length = text.length) {
    const header = Buffer.alloc(14);
    header.writeUInt16BE(0x81ff);
    header.writeBigUInt64BE(BigInt(length), 2);
    line.write(header);
    line.write(text);
  }

  const lines = Array.from({ length: 5 }, () => connect(Number(port), hostname).on('error', () => {}));
  const part = 'a'.repeat(60e6);
  for (const line of lines) {
    line.write(`${handshake.join('\r\n')}\r\n\r\n`);
    await once(line, 'data');
    writeMessage(line, `40${JSON.stringify({ token: ann.token })}`);
    await once(line, 'data');
    line.resume();
    writeMessage(line, part, 64e6);
  }
  await Promise.race(lines.map((line) => new Promise((resolve) => line.once('close', resolve))));
  expect(lines.filter(({ destroyed }) => destroyed)).toHaveLength(1);
  expect(await bob.send({ type: 'USER_ACTIVITY_HEARTBEAT' })).toEqual({ status: 200 });
  for (const line of lines) line.destroy();
  // Later, the lines would end because none of them answers a ping.
}, 40_000);

it('cuts off more windows of one person than anybody has', async ({ scene }) => {
  // One of them is open already.
  const opening = Array.from({ length: 200 }, () => connectSocket(scene.origin, scene.eve));
  const opened = await Promise.allSettled(opening);
  expect(opened.filter(({ status }) => status === 'rejected')).toHaveLength(1);
  for (const result of opened) if (result.status === 'fulfilled') result.value.socket.close();
});

it('cuts off whose first message is large, and takes large ones later', async ({ scene }) => {
  const { ann, origin, homeId, newId } = scene;
  const line = new WebSocket(`${origin.replace('http', 'ws')}/socket.io/?EIO=4&transport=websocket`);
  await once(line, 'message');
  line.send(`40{"token":"${'a'.repeat(100_000)}"}`);
  await once(line, 'close');

  const textContent = 'a'.repeat(300_000);
  const note = { type: 'ELEMENT_CREATE', id: newId(), elementType: 'CARD', content: { textContent } };
  const location = { parentId: homeId, section: 'CANVAS', position: { x: 0, y: 0 } };
  expect(await ann.send({ ...note, location })).toEqual({ status: 200 });
});

it('refuses what would take long to parse, and keeps the connection', async ({ scene }) => {
  const { ann, request } = scene;
  const names = Object.fromEntries(Array.from({ length: 1_500_001 }, (_, index) => [`n${index}`, 1]));
  for (const slow of [Array(2_000_001).fill([]), names]) {
    expect((await request('auth/password/verify', { ...ann, body: { slow } })).status).toBe(413);
    expect(await ann.send({ type: 'ELEMENT_UPDATE', slow })).toMatchObject({ status: 400 });
  }
  expect((await request('auth/password/verify', { ...ann, body: { tokens: 'a,'.repeat(200_000) } })).status).toBe(400);
  expect(await ann.send({ type: 'USER_ACTIVITY_HEARTBEAT' })).toEqual({ status: 200 });
}, 60_000);

it('reads no request that holds more messages than have ever gathered', async ({ scene }) => {
  const { ann, origin } = scene;
  const address = `${origin}/socket.io/?EIO=4&transport=polling&userId=${ann.userId}`;
  const { sid } = JSON.parse((await (await fetch(address)).text()).slice(1));
  const post = async (...messages: string[]) =>
    (await fetch(`${address}&sid=${sid}`, { method: 'POST', body: messages.join('\x1e') })).text();
  expect(await post(`40${JSON.stringify({ token: ann.token })}`)).toBe('ok');
  expect(await post(...Array(9000).fill('6'))).toBe('ok');
  await expect(post(...Array(20_000).fill('6'))).rejects.toThrow();
});

it('ends the connection of whoever keeps it busy with reading', async ({ scene }) => {
  const { ann, bob } = scene;
  const slow = `2${JSON.stringify(['unknown', Array(900_000).fill({})])}`;
  // How many it takes depends on the machine.
  while (ann.socket.connected) {
    ann.socket.io.engine.write(slow);
    expect(await bob.send({ type: 'USER_ACTIVITY_HEARTBEAT' })).toEqual({ status: 200 });
  }
}, 60_000);

it('ends a connection over which binary data comes', async ({ scene }) => {
  const { ann, bob } = scene;
  ann.socket.emit('action', { type: 'ELEMENT_UPDATE', data: Buffer.alloc(10) });
  await new Promise((resolve) => ann.socket.once('disconnect', resolve));
  expect(await bob.send({ type: 'USER_ACTIVITY_HEARTBEAT' })).toEqual({ status: 200 });
});

it('ends a request that never comes whole, and waits longer for one of a user on a slow line', async ({ scene }) => {
  const { hostname, port } = new URL(scene.origin);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const ended: string[] = [];
  const lines = Object.entries({
    stranger: 'Content-Length: 60000',
    user: `Content-Length: 6000000\r\nAuthorization: Bearer ${scene.ann.token}`,
  }).map(([who, headers]) => {
    const line = connect(Number(port), hostname).on('close', () => ended.push(who));
    line.write(`POST /api/auth/login HTTP/1.1\r\nHost: a\r\nContent-Type: application/json\r\n${headers}\r\n\r\n{`);
    return line;
  });
  await vi.waitFor(() => expect(vi.getTimerCount()).toBeGreaterThan(1));
  await new Promise(setImmediate);
  vi.advanceTimersByTime(2 * MINUTE);
  await vi.waitFor(() => expect(ended).toEqual(['stranger']));
  vi.advanceTimersByTime(30 * MINUTE);
  await vi.waitFor(() => expect(ended).toEqual(['stranger', 'user']));
  vi.useRealTimers();
  for (const line of lines) line.destroy();
});

it('stores no long text but the contents of boards', async ({ scene }) => {
  const { ann, boardId, noteId, newId, request, stores } = scene;
  const long = 'a'.repeat(12_000);
  const utm = { utm_source: 'news', utm_medium: long, other: long };
  const account = buildRegistration({ utm, referrerCode: long, deviceId: long });
  expect((await request('auth/register', { body: account })).status).toBe(200);
  const headers = { 'User-Agent': long };
  expect((await request('auth/login', { body: { ...account, deviceId: long }, headers })).status).toBe(200);
  expect(stores.users.getByEmail(account.email)?.acquisition).toEqual({ utm: { utm_source: 'news' } });

  for (const [route, body] of [
    ['elements/attachments/presign', { filename: long, contentType: long, elementId: noteId }],
    ['notifications/push/register', { subscriptionType: 'IOS', deviceToken: long }],
    ['content-reports', { boardId, reason: 'OTHER', source: 'USER', otherDetails: long }],
    ['ai/feedback-reports', { conversationId: long, feedbackCategories: [] }],
  ] as const)
    expect([route, (await request(route, { ...ann, body })).status]).toEqual([route, 400]);
  const reaction = { reactionLatest: { emojiCode: long }, updateType: 'REACTION' };
  for (const action of [
    { type: 'ELEMENT_UPDATE', updates: [{ id: noteId, changes: {}, ...reaction }] },
    { type: 'ELEMENTS_SELECTED', ids: [long] },
    { type: 'USER_UPDATE', changes: { onboarding: long } },
    { type: 'ELEMENT_CREATE', id: newId(), elementType: 'CARD', location: { parentId: boardId, section: long } },
  ])
    expect(await ann.send(action)).toMatchObject({ status: 400 });

  const tables = stores.db.all<{ name: string }>("SELECT name FROM sqlite_master WHERE type = 'table'");
  for (const { name } of tables)
    for (const row of stores.db.all<object>(`SELECT * FROM "${name}"`))
      expect([name, JSON.stringify(row).length < long.length]).toEqual([name, true]);
});

it('takes no picture whose addresses are no texts, since all who see it would read them', async ({ scene }) => {
  const { ann, noteId } = scene;
  const image = { original: { a: 1 }, regular: 5 };
  expect(await ann.send({ type: 'USER_UPDATE', changes: { image } })).toMatchObject({ status: 400 });
  const update = { type: 'ELEMENT_UPDATE', updates: [{ id: noteId, changes: { image } }] };
  expect(await ann.send(update)).toMatchObject({ status: 400 });
});

it("answers other people's sign-ins, board passwords and pictures before the many of one", async ({ scene }) => {
  const { ann, bob, boardId, request, seed, origin } = scene;
  const { id: permissionId } = seed.publish(boardId);
  const link = { permissionId, password: 'a secret' };
  await request(`elements/${boardId}/publish/password`, { ...ann, method: 'PUT', body: link });
  const dataUri = `data:image/png;base64,${(await createPng(50, 50)).toString('base64')}`;

  const work: ((account: typeof ann) => Promise<{ status: number }>)[] = [
    ({ email, password }) => request('auth/login', { body: { email, password } }),
    ({ token }) => request(`elements/${boardId}/validate-password`, { token, body: link }),
    ({ token }) =>
      fetch(`${origin}/media/image`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
        body: JSON.stringify({ dataUri }),
      }),
  ];
  for (const ask of work) {
    // The processes that open pictures take a while to start.
    await Promise.all([ask(ann), ask(bob)]);
    let count = 0;
    const all = Array.from({ length: 12 }, () => ask(ann).then(() => count++));
    await Promise.race(all);
    expect((await ask(bob)).status).toBe(200);
    expect(count).toBeLessThan(8);
    await Promise.all(all);
  }
}, 60_000);

it('leaves room for files while many sign up', async () => {
  let count = 0;
  const all = Array.from({ length: 12 }, () => hashPassword('correct horse').then(() => count++));
  await readFile(import.meta.filename);
  expect(count).toBeLessThan(6);
  await Promise.all(all);
});

it("shuts other users of the computer out of the service's files, also out of older ones", async ({
  onTestFinished,
}) => {
  const dataDir = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  onTestFinished(() => rm(dataDir, { recursive: true }));
  await chmod(dataDir, 0o755);
  for (const folder of ['storage', 'exports']) await mkdir(join(dataDir, folder), { mode: 0o755 });
  await writeFile(join(dataDir, 'secret'), 'a'.repeat(32), { mode: 0o644 });
  openStores(dataDir).db.close();
  await chmod(join(dataDir, 'quorvine.sqlite'), 0o644);

  const stores = openStores(dataDir);
  const names = await readdir(dataDir);
  expect(names).toContain('quorvine.sqlite-wal');
  for (const name of names) expect([name, (await stat(join(dataDir, name))).mode & 0o077]).toEqual([name, 0]);
  stores.db.close();
});
