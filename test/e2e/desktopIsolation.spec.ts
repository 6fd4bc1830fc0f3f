import { once } from 'node:events';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer, get, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { delimiter, join } from 'node:path';
import type { Page } from '@playwright/test';
import { getPublishRoute, type PublishResponse } from '#common/api/sharingApi.ts';
import type { ClientConfig } from '#common/config/clientConfig.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { callApi, signUp } from '#server/testing/apiClient.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import type { ServiceProcess } from '../support/serviceProcess.ts';
import { submitLogin, waitForBoard } from './accounts.ts';
import { test as base, enterNewAccountOnDesktop } from './desktopFixtures.ts';
import { expect } from './fixtures.ts';

declare const __clientconf: ClientConfig;

/** Tells its server, before it loads, all that it can find of the bridge and the token. */
const FOREIGN_PAGE = `<script>
  const found = Object.getOwnPropertyNames(window).filter((name) => /desktopInt|quorvineShell|clientconf/.test(name));
  try { if (top.desktopIntegration) found.push('top'); } catch {}
  try { found.push(...Object.keys(localStorage)); } catch {}
  navigator.sendBeacon('/found/' + (window === top ? 'window' : 'frame') + '?' + found);
</script>
<a href="/away" target="_top">Away</a> <a href="/tab" target="_blank">Tab</a>
<button onclick="window.open('/popup')">Popup</button>`;

type Foreign = { port: number; origin: string; requests: IncomingMessage[]; listFindings(): string[] };

const test = base.extend<{ foreign: Foreign; systemBrowser: { env: NodeJS.ProcessEnv; listOpened(): string[] } }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the needs of a fixture from this pattern
  foreign: async ({}, use) => {
    const requests: IncomingMessage[] = [];
    const server = createServer((request, response) => {
      requests.push(request);
      const status = request.url === '/away' ? 302 : 200;
      response.writeHead(status, { 'Content-Type': 'text/html', Location: '/login' }).end(FOREIGN_PAGE);
    }).listen(0, '127.0.0.1');
    await once(server, 'listening');
    const { port } = server.address() as AddressInfo;
    const listFindings = () => requests.flatMap(({ url = '' }) => (url.startsWith('/found/') ? [url] : []));
    await use({ port, origin: `http://127.0.0.1:${port}`, requests, listFindings });
    server.close().closeAllConnections();
  },
  systemBrowser: async ({ service }, use) => {
    const folder = join(service.dataDir, 'bin');
    const record = join(folder, 'opened');
    mkdirSync(folder);
    writeFileSync(record, '');
    for (const name of ['xdg-open', 'open']) {
      writeFileSync(join(folder, name), `#!/bin/sh\necho "$1" >> "${record}"`, { mode: 0o700 });
    }
    const listOpened = () => readFileSync(record, 'utf8').split('\n').filter(Boolean);
    await use({ env: { PATH: folder + delimiter + process.env.PATH }, listOpened });
  },
});

test.slow();

async function addFrame(page: Page, src: string) {
  const loading = page.waitForEvent('framenavigated', (frame) => frame.url().startsWith(src));
  const style = 'position: fixed; inset: 100px; z-index: 99999; background: white';
  await page.evaluate((fields) => document.body.append(Object.assign(document.createElement('iframe'), fields)), {
    src,
    style,
  });
  return loading;
}

/** Answers the board's read-only link. */
async function publishStrangersBoard({ origin }: ServiceProcess) {
  const stranger = await signUp(origin);
  const id = createElementId('pond01', 0);
  const { socket, send } = await connectSocket(origin, stranger);
  await send({ type: ELEMENT_CREATE, id, elementType: 'BOARD', location: onCanvas(stranger.homeId), sync: true });
  socket.close();
  const { body } = await callApi<PublishResponse>(origin, getPublishRoute(id), { token: stranger.token, body: {} });
  return `${origin}/${id}?p=${body.permission.id}`;
}

async function clickLink(page: Page, href: string, target = '') {
  const style = 'position: fixed; top: 400px; left: 600px; z-index: 99999';
  const fields = { href, target, style, textContent: 'A link' };
  await page.evaluate((all) => document.body.append(Object.assign(document.createElement('a'), all)), fields);
  const link = page.getByRole('link', { name: 'A link' });
  await link.click({ noWaitAfter: true });
  await link.evaluate((node) => node.remove());
}

test('a foreign page gets neither the bridge nor the token, in a frame or in the whole window', async ({
  startDesktop,
  service,
  foreign,
  systemBrowser,
}) => {
  const desktop = await startDesktop(service.origin, systemBrowser.env);
  const { page } = desktop;
  const { token } = await enterNewAccountOnDesktop(desktop, service);
  const address = page.url();
  const { origin, host, hostname, port } = new URL(address);

  const proxied = `${origin}${await page.evaluate(() => __clientconf.serviceProxyRoot)}/api/users/me`;
  const ask = (url: string) => fetch(url, { credentials: 'include', mode: 'no-cors' }).then(({ status }) => status);
  expect(await page.evaluate(ask, proxied)).toBe(200);
  expect(await page.evaluate(ask, `${origin}/api/users/me`)).toBe(404);

  // A picture's address can lead there, too.
  await page.evaluate(
    (src) => new Promise((resolve) => Object.assign(new Image(), { src, onerror: resolve })),
    `/\\${foreign.origin.slice('http://'.length)}/picture.png`,
  );
  expect(foreign.requests.map(({ url }) => url)).toEqual([]);

  // One frame is of another site. The other has the window's own host name at another port, and so shares its process
  // and its cookies.
  for (const frameOrigin of [foreign.origin, `http://${hostname}:${foreign.port}`]) {
    const frame = await addFrame(page, `${frameOrigin}/frame`);
    const session = await page.context().newCDPSession(frameOrigin === foreign.origin ? frame : page);
    const statuses: number[] = [];
    session.on('Network.responseReceivedExtraInfo', ({ statusCode }) => statuses.push(statusCode));
    await expect(frame.getByText('Away')).toBeVisible();
    await session.send('Network.enable');
    for (const url of [proxied, `${service.origin}/api/users/me`]) await frame.evaluate(ask, url);
    await expect.poll(() => statuses).toEqual(expect.arrayContaining([403, 401]));
  }

  const cookie = foreign.requests.find(({ headers }) => headers.cookie)?.headers.cookie ?? '';
  const headers = { host, origin, cookie, 'sec-fetch-site': 'same-origin' };
  const forged = { host: '127.0.0.1', port, method: 'POST', path: '/host/sync/sync-request-state', headers };
  const getStatus = (options: object) =>
    new Promise((resolve) => get(options, ({ statusCode }) => resolve(statusCode)));
  expect(await getStatus(forged)).toBe(404);
  expect(
    await getStatus({ ...forged, method: 'GET', path: new URL(proxied).pathname, headers: { ...headers, cookie: '' } }),
  ).toBe(403);

  const dataFrame = await addFrame(page, 'data:text/html,Foreign');
  expect(await dataFrame.evaluate(() => Object.getOwnPropertyNames(window).join())).not.toMatch(
    /desktopInt|quorvineShell/,
  );
  await page
    .locator('iframe')
    .last()
    .evaluate((node) => node.remove());

  await page.frames().at(-1)?.getByText('Away').click();
  await expect.poll(() => foreign.requests.map(({ url }) => url)).toContain('/away');
  await expect(page.locator('iframe')).toHaveCount(0);
  await waitForBoard(page);
  expect(page.url()).toBe(address);
  await expect.poll(systemBrowser.listOpened).toEqual([`http://${hostname}:${foreign.port}/away`]);

  // The shell may have been quicker than the page in the whole window.
  expect(foreign.listFindings().filter((url) => url !== '/found/window?')).toEqual(['/found/frame?', '/found/frame?']);
  expect(JSON.stringify(foreign.requests.map(({ url, headers }) => [url, headers]))).not.toContain(token);
});

test('links lead to the system browser, but those to a board stay in the window', async ({
  startDesktop,
  service,
  foreign,
  systemBrowser: { env, listOpened },
}) => {
  const desktop = await startDesktop(service.origin, env);
  const { page } = desktop;
  await enterNewAccountOnDesktop(desktop, service);
  const address = page.url();

  await clickLink(page, `${foreign.origin}/plain`);
  await clickLink(page, `${foreign.origin}/blank`, '_blank');
  await clickLink(page, 'mailto:help@a.example');
  await page.evaluate(() => void open('file:///etc/passwd'));
  await clickLink(page, `${service.origin}${new URL(address).hash.slice(1)}?from=link`, '_blank');
  await expect(page).toHaveURL(/quorvine\.localhost.*from=link/);
  await clickLink(page, await publishStrangersBoard(service), '_blank');
  await expect(page.getByRole('button', { name: 'Save to Home' })).toBeVisible();
  expect(foreign.requests).toEqual([]);

  const frame = await addFrame(page, `${foreign.origin}/frame`);
  await frame.getByText('Popup').click();
  await expect.poll(listOpened).toHaveLength(4);
  await frame.getByText('Tab').click();

  await expect
    .poll(() => listOpened().map((url) => url.replace(foreign.origin, '')))
    .toEqual(['/plain', '/blank', 'mailto:help@a.example', '/popup', '/tab']);
  await expect.poll(() => page.context().pages()).toHaveLength(1);
});

test('the outbox opens with its key, which no other program learns', async ({
  startDesktop,
  service,
  systemBrowser,
}) => {
  const desktop = await startDesktop(service.origin, systemBrowser.env);
  const { page, goTo } = desktop;
  const account = await enterNewAccountOnDesktop(desktop, service);
  await goTo('/verification-required');

  const opening = page.context().waitForEvent('page');
  await page.getByRole('link', { name: 'outbox' }).click();
  const outbox = await opening;
  await expect(outbox.getByRole('link', { name: 'Verify email' })).toBeVisible();
  await expect(outbox).toHaveURL(`${service.origin}/outbox`);
  await outbox.getByRole('link', { name: 'Verify email' }).click();
  // The account is logged in in the window, but not at the service's own address.
  await submitLogin(outbox, account);
  await outbox.getByRole('button', { name: 'Verify email' }).click();
  await expect(page.getByRole('heading', { name: 'Email verified!' })).toBeVisible();
  expect(systemBrowser.listOpened()).toEqual([]);
});
