import { readFile } from 'node:fs/promises';
import { devices, expect, type Page } from '@playwright/test';
import { CURRENT_USER_ROUTE } from '#common/api/usersApi.ts';
import { createPng } from '#server/testing/sampleFiles.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { enter, submitLogin, waitForBoard } from './accounts.ts';
import { dropFiles } from './dropFiles.ts';
import { readSnapshot, waitForServiceWorker, waitUntilCached } from './localCache.ts';
import { RECONNECTION } from './offlineFixtures.ts';
import { die, hide } from './pageSteps.ts';
import { getNote, join, type Scene, storeToken, test, visitBoard } from './scene.ts';

test.use({ hasOwnService: true });

const getPictures = ({ stores, boardId }: Scene) =>
  stores.elements.getChildren(boardId).filter(({ elementType }) => elementType === 'IMAGE');

const countKeptFiles = (page: Page) =>
  page.evaluate(async () => {
    const resultOf = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) => request.addEventListener('success', () => resolve(request.result)));
    const connection = await resultOf(indexedDB.open('quorvine-unsaved'));
    const keys = await resultOf(connection.transaction('records').objectStore('records').getAllKeys());
    connection.close();
    return keys.filter((key) => String(key).startsWith('file ')).length;
  });

async function openByLine(page: Page, scene: Scene, origin: string) {
  await storeToken(page, scene.owner.token);
  await page.goto(`${origin}/${scene.boardId}`);
  await expect(getNote(page, 'One tree')).toBeVisible();
  await page.waitForLoadState('networkidle');
}

for (const [moment, serviceWorkers] of [
  ['', 'allow'],
  [', before the code for files has come', 'block'],
] as const) {
  test.describe(() => {
    test.use({ serviceWorkers });

    test(`a picture that is added without a line${moment} reaches everybody after the next start`, async ({
      context,
      browser,
      scene,
    }) => {
      const hasCode = serviceWorkers === 'allow';
      const line = await startFaultyProxy(Number(new URL(scene.origin).port));
      const page = await context.newPage();
      await openByLine(page, scene, line.origin);
      if (hasCode) await waitForServiceWorker(page);

      line.cut();
      await dropFiles(page, [{ name: 'pond.png', type: 'image/png', data: await createPng(600, 300) }], 500, 350);
      if (hasCode) await expect(page.locator('.Image img')).toHaveJSProperty('naturalWidth', 600);
      // Nobody is asked to stay for it.
      await expect
        .poll(() => page.evaluate(() => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))))
        .toBe(true);
      await page.close();

      const other = await join(browser, scene, 'Kim');
      line.mend();
      const next = await context.newPage();
      await openByLine(next, scene, line.origin);
      await expect(other.locator('.Image img')).toBeVisible(RECONNECTION);
      await expect.poll(() => getPictures(scene).map(({ content }) => content?.image)).toMatchObject([{ width: 600 }]);
      await next.close();
      await line.dispose();
    });
  });
}

test.describe('with the build on this device', () => {
  test.use({ serviceWorkers: 'allow' });

  test('a picture whose page has died is sent after its element, when the next start was without a line too', async ({
    context,
    browser,
    scene,
  }) => {
    const line = await startFaultyProxy(Number(new URL(scene.origin).port));
    const page = await context.newPage();
    await openByLine(page, scene, line.origin);
    await waitUntilCached(page);

    line.cut();
    await dropFiles(page, [{ name: 'ticket.png', type: 'image/png', data: await createPng(600, 300) }], 800, 350);
    await expect(page.locator('.Image img')).toHaveJSProperty('naturalWidth', 600);
    const id = await page.locator('.Element', { has: page.locator('.Image') }).getAttribute('data-element-id');
    await hide(page);
    // A phone ends a page that has been out of sight for a while.
    await expect.poll(async () => (await readSnapshot(page))?.storedElementIds).toContain(id);
    await die(page);

    const next = await context.newPage();
    // On a weak line, the user's record is long in coming.
    await next.route(`**/api/${CURRENT_USER_ROUTE}`, async (route) => {
      await new Promise((resolve) => setTimeout(resolve, 10_000));
      await route.continue();
    });
    await next.goto(`${line.origin}/${scene.boardId}`);
    await expect(next.locator('.Image')).toBeVisible();
    line.mend();
    const other = await join(browser, scene, 'Kim');
    await expect(other.locator('.Image img')).toBeVisible(RECONNECTION);
    await expect.poll(() => getPictures(scene).map(({ content }) => content?.image)).toMatchObject([{ width: 600 }]);
    await expect(next.getByText('failed to upload')).toHaveCount(0);
    await next.close();
    await line.dispose();
  });
});

const holdUploads = (page: Page) => page.route('**/storage/**', () => {});

test("a file that is on its way when its owner logs out is nobody else's, and goes on when they are back", async ({
  page,
  scene,
}) => {
  const { owner, origin } = scene;
  const guest = await scene.signUp();
  await enter(page, origin, owner);
  await holdUploads(page);
  const sending = page.waitForRequest('**/storage/**');
  await dropFiles(page, [{ name: 'plan.txt', type: 'text/plain', data: 'Plant in May' }], 500, 350);
  await sending;
  page.on('dialog', (dialog) => dialog.accept());
  const logOut = async () => {
    await page.getByRole('button', { name: 'Settings' }).click();
    await page.getByRole('button', { name: 'Log out' }).click();
  };
  await logOut();

  await page.unrouteAll();
  await submitLogin(page, guest);
  await waitForBoard(page);
  await page.waitForTimeout(1500);
  const getFiles = () =>
    scene.stores.elements.getChildren(owner.homeId).filter(({ elementType }) => elementType === 'FILE');
  expect(getFiles().map(({ content }) => content?.file)).toEqual([null]);

  await logOut();
  await submitLogin(page, owner);
  await expect.poll(() => getFiles()[0]?.content?.file).toMatchObject({ size: 12 });
});

test('a device without room says so, and asks before the page is closed', async ({ page, scene }) => {
  await holdUploads(page);
  await page.addInitScript(() => {
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (value, key) {
      if (value instanceof Blob) throw new DOMException('The disk is full', 'QuotaExceededError');
      return put.call(this, value, key);
    };
  });
  await visitBoard(page, scene);
  await dropFiles(page, [{ name: 'plan.txt', type: 'text/plain', data: 'Plant in May' }], 500, 350);

  await expect(page.getByText('This device has no room left')).toBeVisible();
  expect(await page.evaluate(() => window.dispatchEvent(new Event('beforeunload', { cancelable: true })))).toBe(false);
  await page.unrouteAll();
});

test('a file that the service has no room for waits, and one that it refuses is offered until its owner has it', async ({
  page,
  scene,
}) => {
  await visitBoard(page, scene);
  const headers = { 'Access-Control-Allow-Origin': '*' };
  await page.route('**/storage/**', (route) => route.fulfill({ status: 507, headers }), { times: 1 });
  await dropFiles(page, [{ name: 'plan.txt', type: 'text/plain', data: 'Plant in May' }], 500, 350);
  await expect(page.getByText('Waiting for room on the server to upload 1 file')).toBeVisible();
  const getFile = () => scene.stores.elements.getChildren(scene.boardId).find(({ content }) => content?.file);
  await expect.poll(() => getFile()?.content?.file).toMatchObject({ size: 12 });

  await page.route('**/storage/**', (route) => route.fulfill({ status: 403, headers }));
  await dropFiles(page, [{ name: 'diary.txt', type: 'text/plain', data: 'Rain again' }], 800, 350);
  await expect(page.getByText('"diary.txt" failed to upload')).toBeVisible();
  await page.reload();
  const downloading = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Download it' }).click();
  expect(await readFile(await (await downloading).path(), 'utf8')).toBe('Rain again');

  await page.keyboard.press('Escape');
  await expect(page.getByText('"diary.txt" failed to upload')).toBeHidden();
  await page.reload();
  await expect(getNote(page, 'One tree')).toBeVisible();
  await page.waitForTimeout(1000);
  await expect(page.getByText('"diary.txt" failed to upload')).toBeHidden();
  expect(await countKeptFiles(page)).toBe(0);
});

test.describe('on a phone', () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  test.use(phone);

  test('a photo whose page dies on a slow line is sent by the next', async ({ context, scene }) => {
    const { owner, origin, stores } = scene;
    const page = await context.newPage();
    await storeToken(page, owner.token);
    await page.goto(`${origin}/mobile/quick-notes`);
    await holdUploads(page);
    const sending = page.waitForRequest('**/storage/**');
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: 'Add' }).tap();
    await page.getByRole('button', { name: 'Image', exact: true }).tap();
    await (await chooser).setFiles({ name: 'ticket.png', mimeType: 'image/png', buffer: await createPng(300, 600) });
    await sending;
    const photo = page.locator('.Image img');
    await expect(photo).toHaveJSProperty('naturalWidth', 300);
    await hide(page);
    await die(page);

    // Any board will do.
    const next = await visitBoard(await context.newPage(), scene);
    const listPictures = () =>
      stores.db
        .all<{ record: string }>('SELECT record FROM elements')
        .map(({ record }) => JSON.parse(record))
        .filter(({ elementType }) => elementType === 'IMAGE');
    await expect.poll(listPictures, RECONNECTION).toMatchObject([{ content: { image: { width: 300 } } }]);
    await next.close();
  });
});
