import { once } from 'node:events';
import { createServer } from 'node:http';
import { type BrowserContext, devices, type Page, type WebSocketRoute } from '@playwright/test';
import { electronAppSleep, electronAppWake } from '#common/electron/electronActions.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { callApi, signUp, type TestAccount } from '#server/testing/apiClient.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { seedNotes } from '../support/seedNotes.ts';
import type { ServiceProcess } from '../support/serviceProcess.ts';
import { enter, enterNewAccount, submitLogin } from './accounts.ts';
import { type Desktop, enterNewAccountOnDesktop } from './desktopFixtures.ts';
import { drag, reachTool } from './dragging.ts';
import { expect } from './fixtures.ts';
import { readSnapshot, waitUntilCached } from './localCache.ts';
import { clickAway, dropNewNote, expectNotes, getEditor, getNote, writeNote } from './noteJourney.ts';
import { expectWrittenOnceInOrder, getOverlay, getReconnectingMark, RECONNECTION, test } from './offlineFixtures.ts';
import { typeKeys } from './pageSteps.ts';

test.use({ serviceWorkers: 'allow' });

declare const desktopIntegration: DesktopIntegration;

type Means = { context: BrowserContext; service: ServiceProcess; startDesktop(): Promise<Desktop> };
type Client = { page: Page; account: TestAccount; close(): Promise<unknown>; reopen(): Promise<Page> };

const CLIENTS: Record<string, (means: Means) => Promise<Client>> = {
  async 'a tab'({ context, service }) {
    const page = await context.newPage();
    return {
      page,
      account: await enterNewAccount(page, service.origin),
      close: () => Promise.all([page.waitForEvent('close'), page.close({ runBeforeUnload: true })]),
      async reopen() {
        const next = await context.newPage();
        await next.goto(service.origin);
        return next;
      },
    };
  },
  async 'the desktop window'({ startDesktop, service }) {
    const desktop = await startDesktop();
    return {
      page: desktop.page,
      account: await enterNewAccountOnDesktop(desktop, service),
      close: () => Promise.all([desktop.shell.ended, desktop.pressClose()]),
      reopen: async () => (await startDesktop()).page,
    };
  },
};

test.slow();

for (const [name, open] of Object.entries(CLIENTS)) {
  test(`every edit arrives once and in order when ${name} is closed while the service is away`, async ({
    context,
    service,
    startDesktop,
    database,
  }) => {
    const { page, account, close, reopen } = await open({ context, service, startDesktop });
    const { keyboard } = page;
    await dropNewNote(page, { x: 300, y: 200 });
    await keyboard.type('Begun');
    await service.stop();
    await keyboard.type(' and ended');
    await expect(getReconnectingMark(page)).toBeVisible();
    await clickAway(page);
    await getNote(page, 'Begun').click();
    // The third move equals the first, and is no repeat of it.
    for (const key of ['ArrowRight', 'ArrowLeft', 'ArrowRight']) await keyboard.press(key);
    await dropNewNote(page, { x: 300, y: 400 });
    await keyboard.type('Never left');
    await close();

    await service.start();
    const reopened = await reopen();
    await expectWrittenOnceInOrder(database, account.homeId, 'Never left');
    const history = await expectWrittenOnceInOrder(database, account.homeId, 'Begun and ended');
    const places = history.map((record) => Number(propIn(['location', 'position', 'x'], record)));
    const steps = places.slice(1).map((x, index) => Math.sign(x - (places[index] ?? x)));
    expect(steps.filter(Boolean)).toEqual([1, -1, 1]);
    await expectNotes(reopened, ['Begun and ended', 'Never left']);
  });

  test(`${name} stays open for as long as the service is away, and goes on when it is back`, async ({
    context,
    service,
    startDesktop,
    database,
  }) => {
    const { page, account } = await open({ context, service, startDesktop });
    await dropNewNote(page, { x: 300, y: 200 });
    await page.keyboard.type('Kept');
    await service.stop();
    await expect(getReconnectingMark(page)).toBeVisible();
    await expect(getOverlay(page)).toHaveCount(0);
    await page.keyboard.type(' to the end');

    await expect(getOverlay(page)).toBeVisible(RECONNECTION);
    await typeKeys(page, ', and on');
    await writeNote(page, 'Without a line', { x: 300, y: 500 });
    await getNote(page, 'Without a line').click();
    await page.keyboard.press('Delete');
    await expectNotes(page, ['Kept to the end, and on']);
    await page.keyboard.press('ControlOrMeta+z');
    await expectNotes(page, ['Kept to the end, and on', 'Without a line']);
    await getNote(page, 'Kept').dblclick();
    await expect(getEditor(page)).toBeFocused();
    await page.keyboard.press('ControlOrMeta+End');

    await service.start();
    await seedNotes(service.origin, account, [{ text: 'Made elsewhere', x: 60, y: 5 }]);
    await expect(getOverlay(page)).toHaveCount(0, RECONNECTION);
    await expect(getNote(page, 'Made elsewhere')).toBeVisible();
    await page.keyboard.type(' and seen');
    await writeNote(page, 'Afterwards', { x: 300, y: 400 });
    await expectWrittenOnceInOrder(database, account.homeId, 'Afterwards');
    await expectWrittenOnceInOrder(database, account.homeId, 'Without a line');
    await expectWrittenOnceInOrder(database, account.homeId, 'Kept to the end, and on and seen');
  });
}

test('the desktop window catches up after sleep', async ({ startDesktop, service, database }) => {
  const desktop = await startDesktop();
  const { page } = desktop;
  const account = await enterNewAccountOnDesktop(desktop, service);
  const tellShell = (action: { type: string }) =>
    page.evaluate((sent) => desktopIntegration.sendClientAction(sent), action);
  await writeNote(page, 'Evening', { x: 300, y: 400 });
  await expectWrittenOnceInOrder(database, account.homeId, 'Evening');
  await dropNewNote(page, { x: 300, y: 200 });
  await page.keyboard.type('Half a thought');

  await tellShell(electronAppSleep());
  await expect(getOverlay(page)).toBeVisible();
  await seedNotes(service.origin, account, [{ text: 'Overnight', x: 60, y: 5 }]);
  await tellShell(electronAppWake());

  await expect(getNote(page, 'Overnight')).toBeVisible();
  await expectWrittenOnceInOrder(database, account.homeId, 'Half a thought');
  await expect(getNote(page, 'Half a thought')).toBeVisible();
});

test('a page that is opened anew without the service takes new notes and boards, which arrive later', async ({
  page,
  context,
  service,
  database,
}) => {
  const account = await signUp(service.origin);
  await seedNotes(service.origin, account, [{ text: 'Cached', x: 60, y: 5 }]);
  await enter(page, service.origin, account);
  await waitUntilCached(page);
  await service.stop();
  await page.reload();
  await writeNote(page, 'After a reload', { x: 300, y: 200 });
  await drag(page, await reachTool(page, 'board'), { x: 300, y: 500 });
  await page.keyboard.type('Packing');
  await clickAway(page);
  const board = page.locator('#canvas-viewport .Board');
  await expect(board).toContainText('Packing');
  await page.waitForTimeout(3000);
  await page.close();

  const next = await context.newPage();
  await next.goto(service.origin);
  await expectNotes(next, ['After a reload', 'Cached']);
  await next.locator('#canvas-viewport .Board').dblclick();
  await writeNote(next, 'Socks', { x: 300, y: 200 });

  await service.start();
  await expectWrittenOnceInOrder(database, account.homeId, 'After a reload');
  const isPacking = ({ content }: QVElement) => content?.title === 'Packing';
  const [packing] = database.getChildren(account.homeId).filter(isPacking);
  await expectWrittenOnceInOrder(database, packing?._id ?? '', 'Socks');
});

test('a board opens anew, and stays open, while a proxy answers in place of the service', async ({ page, service }) => {
  const account = await signUp(service.origin);
  await seedNotes(service.origin, account, [{ text: 'Kept', x: 5, y: 5 }]);
  await enter(page, service.origin, account);
  await waitUntilCached(page);
  await service.stop();
  let status = 502;
  const proxy = createServer((_request, answer) => answer.writeHead(status).end('<h1>No service</h1>'));
  proxy.listen(service.port, '127.0.0.1');

  const refusal = page.waitForResponse(/elements\/boards/);
  await page.reload();
  expect((await refusal).status()).toBe(502);
  await expect(getOverlay(page)).toBeVisible(RECONNECTION);
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  await expect(getNote(page, 'Kept')).toBeVisible();
  // A proxy that is being set up anew knows no address.
  status = 404;
  await page.reload();
  await expect(getNote(page, 'Kept')).toBeVisible();

  proxy.closeAllConnections();
  await once(proxy.close(), 'close');
  await service.start();
  await expect(getOverlay(page)).toHaveCount(0, RECONNECTION);
});

test('what needs the service says so, and comes with it', async ({ page, service }) => {
  const account = await signUp(service.origin);
  const { socket, send } = await connectSocket(service.origin, account);
  let parentId = account.homeId;
  for (const [order, title] of ['Journey', 'Rome'].entries()) {
    const id = createElementId('abcdef', order);
    const place = { elementType: 'BOARD', location: onCanvas(parentId, 5, 5), content: { title } };
    await send({ type: ELEMENT_CREATE, id, ...place, sync: true });
    parentId = id;
  }
  socket.close();
  await enter(page, service.origin, account);
  await waitUntilCached(page);
  await service.stop();

  const exportFailure = page.locator('.Toast', { hasText: 'No connection.' });
  await page.getByRole('button', { name: 'Export' }).click();
  await page.getByRole('button', { name: 'Plain text' }).click();
  await expect(exportFailure).toBeVisible();
  const openBoard = (title: string) => page.locator('#canvas-viewport .Board', { hasText: title }).dblclick();
  await openBoard('Journey');
  await openBoard('Rome');
  await expect(page.getByText("This board isn't on this device yet.")).toBeVisible();
  await page.getByRole('button', { name: 'Search' }).click();
  await page.keyboard.type('journey');
  const results = page.locator('.BoardSearchResults');
  await expect(results).toContainText('No connection.');
  await expect(page.getByRole('alertdialog')).toHaveCount(0);

  await service.start();
  await expect(page.locator('#canvas-viewport')).toBeVisible(RECONNECTION);
  await expect(results).toContainText('Journey');
  await expect(results).not.toContainText('No connection.');
  await expect(exportFailure).toHaveCount(0);
});

test('a network that swallows web sockets still lets edits through', async ({ page, service, database }) => {
  await page.routeWebSocket(/socket\.io/, () => {});
  const { homeId } = await enterNewAccount(page, service.origin);
  await writeNote(page, 'By requests', { x: 300, y: 200 });
  await expectWrittenOnceInOrder(database, homeId, 'By requests');
  await expect(getOverlay(page)).toHaveCount(0);
});

/** What happens to a web socket there. */
const POOR_NETWORKS: Record<string, (line: WebSocketRoute) => unknown> = {
  'closes web sockets': (line) => line.close(),
  'swallows web sockets': () => {},
  'begins with requests': (line) => (line.url().includes('sid=') ? line.connectToServer() : line.close()),
};

test('windows without web sockets hear of every edit at once and tell of no loss, also after an update of the service', async ({
  context,
  service,
}) => {
  const account = await signUp(service.origin);
  const windows = await Promise.all(
    Object.entries(POOR_NETWORKS).map(async ([network, handle]) => {
      const page = await context.newPage();
      await page.routeWebSocket(/socket\.io/, handle);
      await enter(page, service.origin, account);
      return { network, page, notice: getOverlay(page).or(getReconnectingMark(page)) };
    }),
  );
  const inEach = (look: (window: (typeof windows)[number]) => Promise<unknown>) => Promise.all(windows.map(look));
  let count = 0;

  /** For half a minute: a request that waits for news is answered after 25 seconds at the latest. */
  async function expectSteadyLines() {
    const losses = inEach(({ network, notice }) =>
      notice.waitFor({ timeout: 30_000 }).then(
        () => network,
        () => 'none',
      ),
    );
    for (let second = 0; second < 30; second += 6) {
      const text = `Note ${count}.`;
      await seedNotes(service.origin, account, [{ text, x: 5 + 15 * (count % 5), y: 5 + 10 * Math.floor(count / 5) }]);
      await inEach(({ network, page }) => expect(getNote(page, text), network).toBeVisible({ timeout: 3000 }));
      count += 1;
      await context.pages()[0]?.waitForTimeout(5000);
    }
    expect(await losses).toEqual(['none', 'none', 'none']);
  }

  await context.pages()[0]?.waitForTimeout(10_000);
  await expectSteadyLines();

  await service.stop();
  const proxy = createServer((_request, answer) => answer.writeHead(502).end()).listen(service.port, '127.0.0.1');
  await inEach(({ page }) => expect(getOverlay(page)).toBeVisible(RECONNECTION));
  proxy.closeAllConnections();
  await once(proxy.close(), 'close');
  await service.start();
  await inEach(({ network, notice }) => expect(notice, network).toHaveCount(0, { timeout: 10_000 }));
  await expectSteadyLines();
});

for (const device of ['Desktop Chrome', 'Pixel 7']) {
  test(`a line that is merely dead is told of ten seconds after an edit: ${device}`, async ({ browser, service }) => {
    const account = await signUp(service.origin);
    await seedNotes(service.origin, account, [{ text: 'Ticket', x: 3, y: 3 }]);
    const page = await (await browser.newContext(devices[device])).newPage();
    let isDead = false;
    await page.routeWebSocket(/socket\.io/, (line) => {
      const other = line.connectToServer();
      line.onMessage((message) => isDead || other.send(message));
      other.onMessage((message) => isDead || line.send(message));
    });
    await enter(page, service.origin, account);
    await expect(getNote(page, 'Ticket')).toBeVisible();
    await page.waitForTimeout(2000);

    isDead = true;
    await getNote(page, 'Ticket').click();
    await page.keyboard.press('ArrowRight');
    await expect(page.getByText('Trying to reconnect...')).toBeVisible();
  });
}

test('a desktop window that the service signs out keeps the last words for the next sign-in', async ({
  startDesktop,
  service,
  database,
}) => {
  const desktop = await startDesktop();
  const { page, goTo } = desktop;
  const account = await signUp(service.origin);
  await goTo('/login');
  const signingIn = page.waitForResponse((response) => response.request().method() === 'POST');
  await submitLogin(page, account);
  const { token } = await (await signingIn).json();
  await writeNote(page, 'Saved', { x: 300, y: 400 });
  await expectWrittenOnceInOrder(database, account.homeId, 'Saved');

  await dropNewNote(page, { x: 300, y: 200 });
  await page.keyboard.type('Half a thought');
  await callApi(service.origin, 'auth/clear-session', { token });
  await submitLogin(page, account);

  await expectWrittenOnceInOrder(database, account.homeId, 'Half a thought');
  await expect(getNote(page, 'Half a thought')).toBeVisible();
});

test('a desktop window that starts while the service is away opens as it was left', async ({
  startDesktop,
  service,
  database,
}) => {
  const first = await startDesktop();
  const account = await enterNewAccountOnDesktop(first, service);
  await writeNote(first.page, 'Ticket', { x: 300, y: 200 });
  await expectWrittenOnceInOrder(database, account.homeId, 'Ticket');
  await expect.poll(async () => JSON.stringify(await readSnapshot(first.page))).toContain(account.userId);
  // An earlier snapshot knows the account, but not yet the note.
  const id = await first.page.locator('.Element', { has: first.page.locator('.Card') }).getAttribute('data-element-id');
  await expect.poll(async () => (await readSnapshot(first.page))?.storedElementIds).toContain(id);
  await Promise.all([first.shell.ended, first.pressClose()]);
  await service.stop();

  const { page } = await startDesktop();
  await expectNotes(page, ['Ticket']);
  await writeNote(page, 'On the train', { x: 300, y: 400 });
  await page.reload();
  await expectNotes(page, ['On the train', 'Ticket']);
  await expect(page.getByRole('alertdialog')).toHaveCount(0);

  await service.start();
  await expectWrittenOnceInOrder(database, account.homeId, 'On the train');
  await writeNote(page, 'Back', { x: 300, y: 600 });
  await expectWrittenOnceInOrder(database, account.homeId, 'Back');
});

test.describe('before the build is kept', () => {
  test.use({ serviceWorkers: 'block' });

  test('tools that cannot be fetched leave the board usable, and come with the service', async ({ page, service }) => {
    const account = await signUp(service.origin);
    await seedNotes(service.origin, account, [{ text: 'Kept', x: 5, y: 5 }]);
    await enter(page, service.origin, account);
    await expect(getNote(page, 'Kept')).toBeVisible();

    await service.stop();
    await Promise.all([
      page.waitForEvent('requestfailed', (request) => /\.css$/.test(request.url())),
      getNote(page, 'Kept').click(),
    ]);
    await service.start();

    await expect(page.getByRole('button', { name: 'Color' })).toBeVisible(RECONNECTION);
    await expect(page.locator('.QuickLineHandle')).toHaveCSS('display', 'grid');
    await expect(getNote(page, 'Kept')).toBeVisible();
  });
});
