/*
 * Tests a running service from the outside, over HTTP and a raw socket, and from the inside,
 * through its stores and the files in its data folder. One service is started before the tests,
 * shared by them and closed at the end, so what one test adds is still there for the next. Tests
 * that start another service give it a subfolder of its own, since a data folder serves one
 * service at a time; only the test of that rule reuses the shared folder.
 */
import { once } from 'node:events';
import { copyFile, mkdir, readFile, writeFile } from 'node:fs/promises';
import { connect } from 'node:net';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { CurrentUserResponse } from '#common/api/usersApi.ts';
import { APP_VERSION } from '#common/config/clientConfig.ts';
import { startService } from './service.ts';
import { callApi, signUp } from './testing/apiClient.ts';
import { startTestService, type TestService } from './testing/testService.ts';

/** SQLite's own. */
const PAGE_SIZE = 4096;

const DEV_PAGE = 'http://127.0.0.1:4872';

let service: TestService;

beforeAll(async () => {
  service = await startTestService({ devPage: DEV_PAGE });
  const { pageDir } = service.settings;
  await mkdir(join(pageDir, 'assets'), { recursive: true });
  await writeFile(join(pageDir, 'index.html'), '<html><head></head><body>application</body></html>');
  await writeFile(join(pageDir, 'assets/index-abc.js'), 'start();');
  // Lies beside the page folder, not in it. From assets, ..%2f..%2fprivate.txt leads exactly here
  // once decoded, so the 404 below is a refusal and not just a missing file.
  await writeFile(join(pageDir, '../private.txt'), 'private');
});
afterAll(() => service.close());

const get = (path: string, init?: RequestInit) => fetch(`${service.origin}${path}`, init);

// The encoded slashes matter: fetch would resolve a plain ../ itself before sending. And %zz is no
// valid escape, so that address cannot be decoded at all.
it.each([
  ['/', 200, 'application'],
  ['/1Wa2bc0000010a/my-board?p=abc', 200, 'window.__clientconf = '],
  ['/site/%3Cb%3Eterms', 200, '<h1>&lt;b&gt;terms</h1>'],
  ['/assets/missing.js', 404, '"error"'],
  ['/assets/..%2f..%2fprivate.txt', 404, '"error"'],
  ['/%zz', 400, 'BAD_REQUEST'],
  ['/api/unknown', 404, '"error"'],
  ['/api//ping', 200, '{"success":true}'],
  ['/api/elements/boards?afterTimestamp=soon', 400, 'BAD_REQUEST'],
  ['/api/version/validate/3.9.0', 200, '{"safe":true,"upToDate":false}'],
  [`/api/version/validate/${APP_VERSION}`, 200, '{"safe":true,"upToDate":true}'],
])('answers %s with %i', async (path, status, text) => {
  const origin = 'http://quorvine.localhost:20123';
  const response = await get(path, { headers: { Origin: origin } });
  expect(await response.text()).toContain(text);
  // The desktop window may read it.
  expect([response.status, response.headers.get('access-control-allow-origin')]).toEqual([status, origin]);
});

// The second origin begins with a host name that is let in above, so a comparison of beginnings
// would accept it. The third is the text "null", as browsers send it for a sandboxed page; the
// null beside it means that the header is missing.
it.each([
  ['https://news.test', null],
  ['http://quorvine.localhost.evil.test:80', null],
  ['null', null],
  [DEV_PAGE, DEV_PAGE],
])('lets a page at %s read: %s', async (origin, allowed) => {
  for (const path of ['/api/ping', '/%zz', '/socket.io/?EIO=4&transport=polling']) {
    const { headers } = await get(path, { headers: { Origin: origin } });
    expect([path, headers.get('access-control-allow-origin')]).toEqual([path, allowed]);
  }
});

it.each(['{', '{"email":{}}'])('refuses the body %s as a bad request', async (body) => {
  const response = await get('/api/auth/login', {
    method: 'POST',
    body,
    headers: { 'Content-Type': 'application/json' },
  });
  expect([response.status, await response.text()]).toEqual([400, expect.stringContaining('BAD_REQUEST')]);
});

it('lets a page of another origin send its tokens', async () => {
  const { headers } = await get('/api/users/me', { method: 'OPTIONS' });
  expect(headers.get('access-control-allow-headers')).toMatch(/Authorization.*quorvine-com-permission-tokens/);
});

it.each(['br', 'gzip', 'identity'])('lets an asset be kept for good, sent as %s', async (encoding) => {
  const response = await get('/assets/index-abc.js', { headers: { 'Accept-Encoding': encoding } });
  expect(await response.text()).toBe('start();');
  expect(response.headers.get('content-encoding') ?? 'identity').toBe(encoding);
  expect(response.headers.get('cache-control')).toContain('immutable');
});

it('lets other sites frame a board by a link to it, and nothing else that has tools', async () => {
  const { homeId } = await service.signUp();
  const boardId = service.seed.add('BOARD', homeId);
  const { id } = service.seed.publish(boardId);
  // The published id makes only its own board frameable: the same id on the home board, or behind
  // an empty first path segment, leaves framing forbidden.
  for (const [path, isFrameable] of [
    [`/${boardId}/my-board?p=${id}`, true],
    [`/preview/${boardId}`, true],
    [`/${boardId}`, false],
    [`/${boardId}?p=made-up`, false],
    [`/${homeId}?p=${id}`, false],
    [`//login?p=${id}`, false],
    ['/account/profile', false],
  ] as const) {
    const policy = (await get(path)).headers.get('content-security-policy');
    expect(policy).toContain("script-src 'self' 'sha256-");
    // A missing policy would count as frameable here, which the check above rules out.
    expect([path, !policy?.includes("frame-ancestors 'none'")]).toEqual([path, isFrameable]);
  }
});

it('keeps sessions over a restart, and never gives a client id twice', async () => {
  const settings = { ...service.settings, dataDir: join(service.settings.dataDir, 'second') };
  const first = await startService(settings);
  const { token, user } = await signUp(first.origin);
  await first.close();

  const second = await startService(settings);
  const { body } = await callApi<CurrentUserResponse>(second.origin, 'users/me', { token });
  await second.close();
  expect(body.user).toMatchObject({ _id: user._id, clientId: expect.stringMatching(/^\w{6}$/) });
  expect(body.user.clientId).not.toBe(user.clientId);
});

it('ends within seconds while a window does not answer, as in a tunnel', async () => {
  const { origin, close } = await startService({
    ...service.settings,
    dataDir: join(service.settings.dataDir, 'third'),
  });
  // A bare TCP connection speaks just enough HTTP to become a WebSocket and then stays silent, so
  // it never answers the service's farewell as a browser would.
  const window = connect(Number(new URL(origin).port), '127.0.0.1');
  const request = `GET /socket.io/?EIO=4&transport=websocket HTTP/1.1
Host: localhost
Connection: Upgrade
Upgrade: websocket
Sec-WebSocket-Version: 13
Sec-WebSocket-Key: ${Buffer.alloc(16).toString('base64')}

`;
  // HTTP ends its lines with CRLF, and the empty line at the end closes the headers; without it
  // the service would go on waiting for more.
  window.write(request.replaceAll('\n', '\r\n'));
  expect(String(await once(window, 'data'))).toContain(' 101 ');
  await close();
  // Not before close() has returned: a broken connection would spare the service the very wait
  // that is tested.
  window.destroy();
}, 30_000);

it('undoes the whole of a failed transaction, nested ones included', () => {
  const { db, elements } = service.stores;
  let id = '';
  const work = () => {
    id = service.seed.add('CARD', 'board');
    throw new Error('refused');
  };
  expect(() => db.transaction(work)).toThrow('refused');
  expect(elements.get(id)).toBeUndefined();
});

it('names a data folder that it cannot use', async () => {
  const dataDir = join(service.settings.dataDir, 'damaged');
  await mkdir(dataDir);
  await writeFile(join(dataDir, 'quorvine.sqlite'), 'no database'.repeat(100));
  await expect(startService({ ...service.settings, dataDir })).rejects.toThrow(`The data in ${dataDir} cannot be used`);
});

it('leaves a data folder to the service that uses it', async () => {
  // Looks like an upload that is still arriving. The refused start must leave it alone, as it
  // belongs to the running service.
  const incoming = join(service.settings.dataDir, 'storage/incoming/photo');
  await writeFile(incoming, 'half of it');
  await expect(startService(service.settings)).rejects.toThrow(/another running service uses it/);
  expect(await readFile(incoming, 'utf8')).toBe('half of it');
});

it('names an empty file of secrets', async () => {
  const dataDir = join(service.settings.dataDir, 'emptied');
  await mkdir(dataDir);
  await writeFile(join(dataDir, 'secret'), '');
  await expect(startService({ ...service.settings, dataDir })).rejects.toThrow('its file "secret" is empty');
});

it('names a taken port', async () => {
  const port = Number(new URL(service.origin).port);
  // The folder is a separate one because the data is opened before the ports: with the shared one
  // the start would fail on the folder and never reach the port.
  await expect(
    startService({ ...service.settings, port, dataDir: join(service.settings.dataDir, 'other') }),
  ).rejects.toThrow(`Port ${port} is taken`);
});

it('names a damage that is found only when the service has begun to read', async () => {
  const { stores, settings, seed } = service;
  const dataDir = join(settings.dataDir, 'damaged-page');
  // A start looks for pictures that still lack their smaller copies.
  seed.add('IMAGE', 'board', { content: { image: { original: 'oak.png' } } });
  // Moves the new row from the write-ahead log into the main file, the only one that is read and
  // copied here.
  stores.db.get('PRAGMA wal_checkpoint');
  const content = await readFile(join(settings.dataDir, 'quorvine.sqlite'));
  // The start of the page that holds the row: an offset of 10,000 gives 2 * 4096 = 8192, and the
  // bytes up to 12,288 are overwritten. The other pages stay as they were, so the damage shows
  // only when this one is read.
  const page = Math.floor(content.indexOf('"original":"oak.png"') / PAGE_SIZE) * PAGE_SIZE;
  await mkdir(dataDir);
  await writeFile(join(dataDir, 'quorvine.sqlite'), content.fill(7, page, page + PAGE_SIZE));
  await expect(startService({ ...settings, dataDir })).rejects.toThrow(/its database is damaged/);
});

it('names a database that was damaged while it was copied', async () => {
  const { stores, settings } = service;
  const dataDir = join(settings.dataDir, 'damaged-copy');
  const path = join(dataDir, 'quorvine.sqlite');
  stores.db.get('PRAGMA wal_checkpoint');
  // Written after the checkpoint, so this change goes to the write-ahead log, and the copy needs
  // both files.
  stores.db.run(`UPDATE counters SET value = value + 1`);
  await mkdir(dataDir);
  for (const ending of ['', '-wal'])
    await copyFile(`${join(settings.dataDir, 'quorvine.sqlite')}${ending}`, path + ending);
  // The undamaged copy must start, or the refusals below would prove nothing about the damage.
  await (await startService({ ...settings, dataDir })).close();

  // Copied afresh, because the start and close in between have worked on the first copy.
  for (const ending of ['', '-wal'])
    await copyFile(`${join(settings.dataDir, 'quorvine.sqlite')}${ending}`, path + ending);
  const content = await readFile(path);
  await writeFile(path, content.fill(7, content.length / 2, content.length / 2 + 20_000));
  await expect(startService({ ...settings, dataDir })).rejects.toThrow(/its database is damaged/);

  await writeFile(path, 'no database');
  await expect(startService({ ...settings, dataDir })).rejects.toThrow(/its database is damaged/);
});
