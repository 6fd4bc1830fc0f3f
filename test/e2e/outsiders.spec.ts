import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, type Page } from '@playwright/test';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { hashPassword } from '#server/app/components/auth/passwords.ts';
import { addNote, getNote, storeToken, test, visitBoard } from './scene.ts';

test('a link with a token signs nobody in, and a guest’s open page follows the board until its link is closed', async ({
  page,
  scene,
}) => {
  const { owner, boardId } = scene;
  await page.goto(`/login-success#token=${owner.token}&state=guessed`);
  await expect(page.getByRole('button', { name: 'Log in', exact: true })).toBeVisible();

  await page.goto(`/${boardId}?p=${scene.seed.publish(boardId).id}`);
  await expect(getNote(page, 'One tree')).toBeVisible();
  const expectOnReturn = (check: () => Promise<void>) =>
    expect(async () => {
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
      await check();
    }).toPass();

  addNote(scene, 'A bench', 50, 4);
  await expectOnReturn(() => expect(getNote(page, 'A bench')).toBeVisible({ timeout: 1000 }));
  await scene.request(`elements/${boardId}/publish`, { token: owner.token, method: 'DELETE' });
  await expectOnReturn(() => expect(getNote(page, 'One tree')).toBeHidden({ timeout: 1000 }));
});

test('a guest’s link that is opened without a line opens by itself when it is back', async ({ page, scene }) => {
  await page.route('**/api/**', (route) => route.abort());
  await page.goto(`/${scene.boardId}?p=${scene.seed.publish(scene.boardId).id}`);
  await expect(page.getByText("This board isn't on this device yet.")).toBeVisible();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  await page.unrouteAll();
  await expect(getNote(page, 'One tree')).toBeVisible();
});

test('a guest’s board that a proxy does not find is asked for every few seconds, and not without a pause', async ({
  page,
  scene,
}) => {
  let requestCount = 0;
  await page.route('**/api/elements/boards**', (route) => {
    requestCount += 1;
    return route.fulfill({ status: 404, contentType: 'text/html', body: '<h1>Not found</h1>' });
  });
  await page.goto(`/${scene.boardId}?p=${scene.seed.publish(scene.boardId).id}`);
  await expect(page.getByText("This board isn't on this device yet.")).toBeVisible();
  await page.waitForTimeout(2000);
  expect(requestCount).toBeLessThan(8);
  await page.unrouteAll();
  await expect(getNote(page, 'One tree')).toBeVisible();
});

test('a guest sees to-dos, tables and comments together with the notes', async ({ page, scene }) => {
  const views = ['TaskListContainer', 'TableContainer', 'CommentThreadContainer'];
  const requested = Promise.all(views.map((view) => page.waitForRequest((request) => request.url().includes(view))));
  await page.route(/api\/elements\/boards/, async (route) => {
    await requested;
    await route.continue();
  });
  await page.goto(`/${scene.boardId}?p=${scene.seed.publish(scene.boardId).id}`);
  await expect(getNote(page, 'One tree')).toBeVisible();
});

for (const isGuest of [true, false]) {
  const person = isGuest ? 'a guest' : 'a signed-in reader';
  test(`the board behind a link is asked for before the scripts have come, and only once, for ${person}`, async ({
    page,
    scene,
  }) => {
    const { seed, boardId, stores } = scene;
    const urls: string[] = [];
    page.on('request', (request) => urls.push(request.url()));
    const boardRequest = page.waitForRequest(/api\/elements\/boards/);
    await page.route('**/*.js', async (route) => {
      await boardRequest;
      await route.continue();
    });
    if (!isGuest) await storeToken(page, (await scene.signUp()).token);
    await page.goto(`/${boardId}?p=${seed.publish(boardId).id}&from=messenger`);

    await expect(getNote(page, 'One tree')).toBeVisible();
    const isExchange = (url: string) => url.includes('permissions/token');
    const isWholeBoard = (url: string) => url.includes(`ids=${boardId}`) && !url.includes('afterTimestamp');
    expect([urls.filter(isExchange).length, urls.filter(isWholeBoard).length]).toEqual([1, 1]);

    const countViews = () => stores.history.getGuestViews(boardId).map(({ viewCount }) => viewCount);
    expect(countViews()).toEqual(isGuest ? [1] : []);
    await page.reload();
    await expect(getNote(page, 'One tree')).toBeVisible();
    expect(countViews()).toEqual(isGuest ? [2] : []);
  });
}

test('a guest’s right click opens the menu of a board, and any other click asks for an account', async ({
  page,
  scene,
}) => {
  const { seed, boardId } = scene;
  seed.add('BOARD', boardId, {
    location: { parentId: boardId, section: 'CANVAS', position: { x: 50, y: 4, score: 1 } },
    content: { title: 'Shed' },
  });
  await page.goto(`/${boardId}?p=${seed.publish(boardId, { value: PERMISSION_VALUES.READ_AND_FEEDBACK }).id}`);
  await page.locator('.board-tile').click({ button: 'right' });
  await expect(page.getByRole('menuitem', { name: 'Open in new tab' })).toBeVisible();
  // The question would come a moment after the click.
  await page.waitForTimeout(500);
  await expect(page).toHaveURL(/courtyard-garden/);

  await page.keyboard.press('Escape');
  await page.mouse.click(900, 600, { button: 'right' });
  await expect(page).toHaveURL(/app-register/);

  await page.goBack();
  await page.getByText('One tree').click();
  await expect(page).toHaveURL(/app-register/);
});

test('a guest who presents a published board comes back from the boards inside it', async ({ page, scene }) => {
  await page.goto(`/${scene.boardId}?p=${scene.seed.publish(scene.owner.homeId).id}`);
  await expect(page.getByText('Read only')).toBeVisible();
  await page.getByRole('button', { name: 'View' }).click();
  await page.getByRole('button', { name: 'Start presenting' }).click();
  await page.getByRole('button', { name: 'Parent board' }).click();
  await expect(page.locator('.board-tile', { hasText: 'Courtyard garden' })).toBeVisible();
  await expect(page.getByText('Read only')).toBeHidden();
});

test('a guest gives the password of a board once, not after every reload', async ({ page, scene }) => {
  const link = scene.seed.publish(scene.boardId, { passwordHash: await hashPassword('sesame') });
  await page.goto(`/${scene.boardId}?p=${link.id}`);
  await page.getByLabel('Password', { exact: true }).fill('sesame');
  await page.keyboard.press('Enter');
  await expect(getNote(page, 'One tree')).toBeVisible();

  await page.reload();
  await expect(getNote(page, 'One tree')).toBeVisible();
});

test('a board that another page of this host shows by its link lets its owner only read, and a guest sign up', async ({
  browser,
  scene,
}) => {
  const site = createServer((_request, response) => response.end()).listen(0, '127.0.0.1');
  await once(site, 'listening');
  const link = scene.seed.publish(scene.boardId, { value: PERMISSION_VALUES.READ_AND_FEEDBACK });
  const embedBoard = async (page: Page) => {
    await page.goto(`http://127.0.0.1:${(site.address() as AddressInfo).port}`);
    await page.setContent(`<iframe width="1200" height="700"
      src="${scene.origin}/${scene.boardId}?p=${link.id}"></iframe>`);
    return page.frameLocator('iframe');
  };
  const page = await visitBoard(await browser.newPage(), scene);
  await expect(page.locator('#element-tool-card')).toBeVisible();

  const frame = await embedBoard(page);
  await expect(frame.getByText('One tree')).toBeVisible();
  await expect(frame.getByRole('link', { name: /Open in/ })).toBeVisible();
  await expect(frame.locator('#element-tool-card')).toHaveCount(0);

  const guest = await browser.newPage();
  const signUpOpened = guest.waitForEvent('popup');
  await (await embedBoard(guest)).getByRole('button', { name: 'Add a comment' }).click();
  await expect((await signUpOpened).getByRole('button', { name: 'Register' })).toBeVisible();
  site.close();
});

test('the browser that draws an export reaches no private address', async ({ scene }) => {
  test.slow();
  const requested: unknown[] = [];
  const intranet = createServer((request, response) => {
    requested.push(request.url);
    response.end();
  }).listen(0, '127.0.0.1');
  await once(intranet, 'listening');
  const url = `http://127.0.0.1:${(intranet.address() as AddressInfo).port}/camera.png`;
  scene.seed.add('IMAGE', scene.boardId, {
    location: { parentId: scene.boardId, section: 'CANVAS', position: { x: 50, y: 4, score: 1 } },
    content: { image: { original: url, regular: url, large: url, width: 400, height: 300 } },
  });

  const { status } = await fetch(`${scene.origin}/media/export/${scene.boardId}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${scene.owner.token}` },
    body: JSON.stringify({ format: 'canvas', fileType: ExportMimeType.PNG }),
  });
  intranet.close();

  expect(status).toBe(200);
  expect(requested).toEqual([]);
});
