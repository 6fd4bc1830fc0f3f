import { appendFile, cp, readFile, writeFile } from 'node:fs/promises';
import { createServer, type Socket } from 'node:net';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { range } from 'es-toolkit';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { ELEMENT_DELETE, ELEMENT_MOVE_MULTI, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { readSettings } from '#server/settings.ts';
import { signUp } from '#server/testing/apiClient.ts';
import { createPng } from '#server/testing/sampleFiles.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { seedNotes } from '../support/seedNotes.ts';
import { enter, waitForBoard } from './accounts.ts';
import { expect, test as withProcess } from './fixtures.ts';
import {
  callStore,
  ELEMENTS,
  readSnapshot,
  readSnapshots,
  type Snapshot,
  waitForServiceWorker,
  waitUntilCached,
  writeSnapshot,
} from './localCache.ts';
import { writeNote } from './noteJourney.ts';
import { followRoute } from './pageSteps.ts';

const { pageDir } = readSettings(process.env);

const test = withProcess.extend<{ local: TestService }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads a fixture's needs from this pattern
  local: async ({}, use) => {
    const service = await startTestService({ pageDir });
    await use(service);
    await service.close();
  },
  // biome-ignore lint/correctness/noEmptyPattern: as above
  baseURL: ({}, use) => use(undefined),
});

test.use({ serviceWorkers: 'allow', hasOwnService: true });

/** Goes to a document of the same origin in which the application does not run. */
const leave = (page: Page, origin: string) => page.goto(`${origin}/site/terms`);

/** Keeps the service's answers from the page until the returned function is called. */
async function holdAnswers(page: Page, addresses: string | RegExp = '**/api/**') {
  const { promise, resolve } = Promise.withResolvers<void>();
  await page.context().route(addresses, (route) => promise.then(() => route.continue()));
  return resolve;
}

const getNote = (page: Page, text: string) => page.locator('.CanvasElement', { hasText: text });

const addBoard = ({ seed }: TestService, parentId: string) =>
  seed.add('BOARD', parentId, { location: onCanvas(parentId, 90, 5) });

/** So far down that a page which shows the home board does not know of it. */
const addFarBoard = (service: TestService, homeId: string) =>
  addBoard(service, addBoard(service, addBoard(service, homeId)));

const addNote = (service: TestService, boardId: string, text: string, y = 5) =>
  service.seed.add('CARD', boardId, {
    location: onCanvas(boardId, 5, y),
    content: { textContent: convertSimpleStringToTiptapContent(text) },
  });

test('a board opens from a snapshot of yesterday, and then catches up with the service', async ({ page, local }) => {
  const account = await local.signUp();
  const { homeId } = account;
  const otherBoardId = addBoard(local, homeId);
  const texts = ['Old text', 'Moves', 'Leaves', 'Deleted'];
  const [changed, moved, leaves, deleted] = texts.map((text, row) => addNote(local, homeId, text, 5 + row * 10));
  await enter(page, local.origin, account);
  await waitUntilCached(page);
  await leave(page, local.origin);

  const { socket, send } = await connectSocket(local.origin, account);
  const textContent = convertSimpleStringToTiptapContent('New text');
  await send({ type: ELEMENT_UPDATE, updates: [{ id: changed, changes: { textContent } }] });
  await send({ type: ELEMENT_MOVE_MULTI, moves: [{ id: moved, location: onCanvas(homeId, 50, 15) }] });
  await send({ type: ELEMENT_MOVE_MULTI, moves: [{ id: leaves, location: onCanvas(otherBoardId, 5, 5) }] });
  await send({ type: ELEMENT_DELETE, id: deleted, knownWork: ['Deleted'] });
  socket.close();
  addNote(local, homeId, 'Added', 50);

  await writeSnapshot(page, { ...(await readSnapshot(page)), timestamp: Date.now() - 24 * 3_600_000 });
  // A weak line may go after the first answer.
  const release = await holdAnswers(page, /\/api\/(?!ping)/);
  await page.goto(local.origin);
  for (const text of texts) await expect(getNote(page, text)).toBeVisible();
  const before = await getNote(page, 'Moves').boundingBox();

  release();
  for (const text of ['New text', 'Added']) await expect(getNote(page, text)).toBeVisible();
  for (const text of ['Old text', 'Leaves', 'Deleted']) await expect(getNote(page, text)).toHaveCount(0);
  expect((await getNote(page, 'Moves').boundingBox())?.x).toBeGreaterThan((before?.x ?? 0) + 300);

  const readStored = async () => JSON.stringify(await callStore(page, ELEMENTS, 'getAll'));
  await expect.poll(readStored).toContain('New text');
  expect(await readStored()).not.toContain('Deleted');
});

type Scene = { page: Page; local: TestService; snapshot: Snapshot; noteId: string };

const UNUSABLE_CACHES: Record<string, (scene: Scene) => Promise<unknown>> = {
  'that is no record': ({ page }) => writeSnapshot(page, 'garbage'),
  'with a damaged slice': ({ page, snapshot }) => {
    const { keys, items } = snapshot.state;
    items[keys.indexOf('asyncResources')] = { value: { boards: { a: null } } };
    return writeSnapshot(page, snapshot);
  },
  'that lacks an element': ({ page, noteId }) => callStore(page, ELEMENTS, 'delete', noteId),
  'of another build': ({ page, snapshot }) => writeSnapshot(page, { ...snapshot, version: '0.0.1' }),
  'of another user': async ({ page, local }) =>
    page.evaluate((token) => localStorage.setItem('token', token), (await local.signUp()).token),
};

for (const [name, spoil] of Object.entries(UNUSABLE_CACHES)) {
  test(`a cache ${name} is dropped without a trace`, async ({ page, local }) => {
    const account = await local.signUp();
    const noteId = addNote(local, account.homeId, 'From the cache');
    await enter(page, local.origin, account);
    await waitUntilCached(page);
    await leave(page, local.origin);
    await spoil({ page, local, noteId, snapshot: (await readSnapshot(page)) as Snapshot });

    const errors: unknown[] = [];
    page.on('pageerror', (error) => errors.push(error));
    // A service that does not even answer a ping is away, and then an old snapshot is better than nothing.
    const release = await holdAnswers(page, /\/api\/(?!ping)/);
    await page.goto(local.origin);
    await expect(page.locator('.InitialPageLoader .PageLoaderMain')).toBeVisible();
    expect(await readSnapshot(page)).toBeUndefined();

    release();
    await waitForBoard(page);
    await expect(page.getByRole('dialog')).toHaveCount(0);
    expect(errors).toEqual([]);
  });
}

test('the address that clears the cache starts anew from the service', async ({ page, local }) => {
  await enter(page, local.origin, await local.signUp());
  await waitUntilCached(page);

  const release = await holdAnswers(page);
  await page.goto(`${local.origin}/clear-cache`, { waitUntil: 'commit' });
  await expect(page.locator('.InitialPageLoader .PageLoaderMain')).toBeVisible();
  release();
  await waitForBoard(page);
});

test('a device that was emptied has the boards that were viewed last again, also without a connection', async ({
  page,
  context,
  local,
}) => {
  const account = await local.signUp();
  const romeId = addFarBoard(local, account.homeId);
  const noteId = addNote(local, romeId, 'Colosseum');
  await enter(page, local.origin, account);
  await waitForServiceWorker(page);
  await followRoute(page, `/${romeId}`);
  await expect(getNote(page, 'Colosseum')).toBeVisible();

  // As after two reloads in a row.
  await page.evaluate(() => localStorage.setItem('quorvine.appLocalCacheReset', 'true'));
  await page.goto(`${local.origin}/${account.homeId}`);
  await waitForBoard(page);
  await expect.poll(async () => (await readSnapshot(page))?.storedElementIds).not.toContain(noteId);
  await expect.poll(async () => (await readSnapshot(page))?.storedElementIds).toContain(noteId);
  await context.setOffline(true);
  await page.reload();
  await followRoute(page, `/${romeId}`);
  await expect(getNote(page, 'Colosseum')).toBeVisible();
});

/** So far to the right that a page which shows the board does not load it. */
async function addFarPicture({ seed, stores }: TestService, boardId: string) {
  const filesOrigin = 'http://earlier.example';
  const file = { filesOrigin, name: 'regular.png', contentType: 'image/png' };
  const regular = await stores.storage.add(await createPng(600, 300), file);
  const image = { original: `${filesOrigin}/storage/gone/ticket.png`, regular, width: 600, height: 300 };
  return seed.add('IMAGE', boardId, { location: onCanvas(boardId, 400, 5), content: { image } });
}

const listPictures = (page: Page) =>
  page.evaluate(async () => {
    const isThere = await caches.has('quorvine-pictures');
    return isThere ? (await (await caches.open('quorvine-pictures')).keys()).length : 0;
  });

test('a picture that was never on screen shows without a connection, and goes with its element', async ({
  page,
  context,
  local,
}) => {
  const account = await local.signUp();
  const id = await addFarPicture(local, account.homeId);
  await enter(page, local.origin, account);
  await waitUntilCached(page);
  await expect.poll(() => listPictures(page), { timeout: 30_000 }).toBe(1);

  await context.setOffline(true);
  await page.reload();
  await waitForBoard(page);
  await page.locator('#canvas-viewport').evaluate((node) => node.scrollTo({ left: 4000 }));
  await expect(page.locator('.Image img')).toHaveJSProperty('naturalWidth', 600);

  await context.setOffline(false);
  const { socket, send } = await connectSocket(local.origin, account);
  await send({ type: ELEMENT_DELETE, id, knownWork: [] });
  socket.close();
  await expect.poll(() => listPictures(page), { timeout: 60_000 }).toBe(0);
});

test('signing out leaves nothing of the boards', async ({ page, local }) => {
  const account = await local.signUp();
  addNote(local, account.homeId, 'Private');
  await addFarPicture(local, account.homeId);
  await enter(page, local.origin, account);
  await waitUntilCached(page);
  await expect.poll(() => listPictures(page), { timeout: 30_000 }).toBe(1);
  expect(JSON.stringify(await callStore(page, ELEMENTS, 'getAll'))).toContain('Private');

  await getNote(page, 'Private').click();
  await page.keyboard.press('ArrowRight');
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByText('Log out').click();
  await expect.poll(() => callStore(page, ELEMENTS, 'getAll')).toEqual([]);

  // This is longer than the wait of the save that the move has asked for.
  await page.waitForTimeout(1500);
  expect(await readSnapshot(page)).toBeUndefined();
  expect(await callStore(page, ELEMENTS, 'getAll')).toEqual([]);
  expect(await listPictures(page)).toBe(0);
});

test('a purged board comes back from the local database, and then catches up', async ({ page, local }) => {
  const account = await local.signUp();
  const { homeId } = account;
  const [oldId = '', ...laterIds] = range(17).map(() => local.seed.add('BOARD', homeId));
  const [noteId = ''] = range(760).map((row) => addNote(local, oldId, `Note ${row}.`, 5 + row * 10));
  const visit = async (boardId: string) => {
    await followRoute(page, `/${boardId}`);
    await waitForBoard(page);
  };

  await enter(page, local.origin, account);
  await visit(oldId);
  await expect(getNote(page, 'Note 0.')).toBeVisible();
  await expect.poll(async () => (await readSnapshot(page))?.storedElementIds).toContain(noteId);
  for (const id of laterIds) await visit(id);
  await expect.poll(async () => (await readSnapshot(page))?.storedElementIds).not.toContain(noteId);

  local.seed.change(noteId, { content: { textContent: convertSimpleStringToTiptapContent('Changed') } });
  const release = await holdAnswers(page);
  await visit(oldId);
  await expect(getNote(page, 'Note 0.')).toBeVisible();
  release();
  await expect(getNote(page, 'Changed')).toBeVisible();
});

test('the page opens with the service away, and what is done meanwhile arrives later', async ({
  page,
  browser,
  service,
}) => {
  const account = await signUp(service.origin);
  await seedNotes(service.origin, account, [{ text: 'Kept', x: 5, y: 5 }]);
  await enter(page, service.origin, account);
  await waitUntilCached(page);

  await service.stop();
  // Whoever reloads again and again asks for a new start, for which there is nothing now.
  for (const _time of ['first', 'second', 'third']) {
    await page.reload();
    await expect(getNote(page, 'Kept')).toBeVisible();
  }
  await getNote(page, 'Kept').click();
  await getNote(page, 'Kept').click();
  await expect(page.locator('.ProseMirror[contenteditable=true]')).toBeFocused();
  await page.keyboard.type(' while away');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await service.start();
  const onlooker = await browser.newPage();
  await enter(onlooker, service.origin, account);
  await expect(getNote(onlooker, 'Kept while away')).toBeVisible({ timeout: 20_000 });
  await expect(getNote(page, 'Kept while away')).toBeVisible();
  await onlooker.close();
});

for (const [name, isForced] of [
  ['', false],
  [', also if one was reloaded past its caches meanwhile', true],
] as const) {
  test(`a start without a connection finds the boards of all pages that were open${name}`, async ({
    page,
    context,
    local,
  }) => {
    const account = await local.signUp();
    const readIds = async () => (await readSnapshots(page)).flatMap(({ storedElementIds }) => storedElementIds);
    await enter(page, local.origin, account);
    await waitUntilCached(page);
    const romeId = addFarBoard(local, account.homeId);
    const noteId = addNote(local, romeId, 'Colosseum');
    const other = await context.newPage();
    await other.goto(`${local.origin}/${romeId}`);
    await expect.poll(readIds).toContain(noteId);

    if (isForced) {
      const browser = await context.newCDPSession(page);
      await Promise.all([page.waitForEvent('load'), browser.send('Page.reload', { ignoreCache: true })]);
      await waitForBoard(page);
      await expect.poll(readIds).toContain(noteId);
    }
    await context.setOffline(true);
    await page.bringToFront();
    await writeNote(page, 'Sunglasses', { x: 300, y: 400 });
    const writtenId = await page.locator('.Element', { hasText: 'Sunglasses' }).getAttribute('data-element-id');
    await expect.poll(readIds).toContain(writtenId);
    await expect.poll(async () => JSON.stringify(await callStore(page, ELEMENTS, 'getAll'))).toContain('Sunglasses');
    await page.close();
    await other.close();
    const next = await context.newPage();
    await next.goto(`${local.origin}/${romeId}`);
    await expect(getNote(next, 'Colosseum')).toBeVisible();
    await followRoute(next, `/${account.homeId}`);
    await expect(getNote(next, 'Sunglasses')).toBeVisible();
  });
}

test('the page opens over a dead line, on which nothing is answered or refused', async ({ page, service }) => {
  const account = await signUp(service.origin);
  await seedNotes(service.origin, account, [{ text: 'Kept', x: 5, y: 5 }]);
  await enter(page, service.origin, account);
  await waitUntilCached(page);

  await service.stop();
  const lines: Socket[] = [];
  const deadEnd = createServer((line) => lines.push(line)).listen(service.port, '127.0.0.1');
  await page.reload({ waitUntil: 'commit' });
  await expect(getNote(page, 'Kept')).toBeVisible();
  for (const line of lines) line.destroy();
  deadEnd.close();
});

test('a new build takes the place of the kept one at the next load', async ({ page }, testInfo) => {
  const ownPageDir = testInfo.outputPath('page');
  await cp(pageDir, ownPageDir, { recursive: true });
  const service = await startTestService({ pageDir: ownPageDir });
  /** Nothing while a worker is still being installed. */
  const getCacheNames = () =>
    page.evaluate(async () => {
      const { installing, waiting } = await navigator.serviceWorker.ready;
      return installing || waiting ? [] : caches.keys();
    });
  await page.goto(`${service.origin}/login`);
  await waitForServiceWorker(page);
  const formerNames = await getCacheNames();

  const workerFile = join(ownPageDir, 'service-worker.js');
  await writeFile(workerFile, (await readFile(workerFile, 'utf8')).replace(/"id":"\w+"/, '"id":"next"'));
  await appendFile(join(ownPageDir, 'index.html'), '<p id="next-build"></p>');
  await page.reload();
  await expect(page.locator('#next-build')).toBeAttached();
  await expect.poll(getCacheNames, { timeout: 20_000 }).toEqual([...formerNames, 'quorvine-page-next']);

  await service.close();
  await page.reload();
  await expect(page.locator('#next-build')).toBeAttached();
});
