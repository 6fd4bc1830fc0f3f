import { expect, type Locator } from '@playwright/test';
import sharp from 'sharp';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getBox, holdCode } from './pageSteps.ts';
import { getNote, storeToken, test, visitBoard } from './scene.ts';

test('asks for the board without waiting for the user, and shows it without the socket', async ({ page, scene }) => {
  await storeToken(page, scene.owner.token);
  await page.routeWebSocket(/socket/, (socket) => socket.close());
  await page.route(/socket\.io/, (route) => route.abort());
  const boardRequest = page.waitForRequest(/api\/.*boards/);
  await page.route(/api\/users\/me$/, (route) => boardRequest.then(() => route.continue()));

  await page.goto(`/${scene.boardId}/an-older-title`);

  await expect(page.getByText('One tree')).toBeVisible();
  await expect(page).toHaveURL(`/${scene.boardId}/courtyard-garden`);
  await expect(page).toHaveTitle('Courtyard garden - Quorvine');
});

test('asks for the board in the address once, and before anything is drawn', async ({ page, scene }) => {
  await storeToken(page, scene.owner.token);
  await page.addInitScript((boardId) => {
    const send = window.fetch;
    window.fetch = (input, options) => {
      const url = String(input);
      const isWholeBoard = /elements\/boards/.test(url) && !url.includes('afterTimestamp');
      if (isWholeBoard && url.includes(boardId))
        performance.mark('board', { detail: document.querySelector('.App') ? 'late' : 'early' });
      return send(input, options);
    };
  }, scene.boardId);
  await page.goto(`/${scene.boardId}`);
  await expect(page.getByText('One tree')).toBeVisible();

  const readMarks = () => performance.getEntriesByName('board').map((mark) => (mark as PerformanceMark).detail);
  expect(await page.evaluate(readMarks)).toEqual(['early']);
});

test('renames a board in its header, undoes that, and finds the way home and back', async ({ page, scene }) => {
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);
  const undo = page.getByRole('button', { name: 'Undo' });
  await expect(undo).toBeDisabled();
  const saving = page.locator('.SavingFeedbackUtil');
  const { width } = await getBox(saving);

  await page.getByRole('button', { name: 'Courtyard garden' }).click();
  await page.keyboard.type('Roof\n');
  await expect(saving).toHaveText('Saving...');
  // Coming and going, it does not shift the end of a long title.
  expect((await getBox(saving)).width).toBe(width);
  await expect(page).toHaveURL(`/${scene.boardId}/roof`);
  await undo.click();
  await expect(page).toHaveURL(`/${scene.boardId}/courtyard-garden`);

  await page.getByRole('link', { name: 'Home' }).click();
  await expect(page.locator('.workspace-root-board')).toBeVisible();
  await expect(page.getByText('One tree')).toBeHidden();
  await page.goBack();
  await expect(page.getByText('One tree')).toBeVisible();

  await page.getByRole('link', { name: 'Home' }).click();
  await expect(page.locator('.workspace-root-board')).toBeVisible();
  await page.getByRole('button', { name: 'Redo' }).click();
  await expect(page).toHaveURL(`/${scene.boardId}/roof`);

  await page.getByText('One tree').click();
  await page.keyboard.press('Enter');
  await expect(page.locator('[contenteditable=true]')).toBeFocused();
  await page.keyboard.type(', felled');
  await page.goBack();
  await expect(page.locator('.workspace-root-board')).toBeVisible();
  await undo.click();
  await expect(page).toHaveURL(`/${scene.boardId}/roof`);
  await expect(page.getByText('One tree')).toHaveText('One tree');
});

test('goes on from "/" with the board that was viewed last', async ({ page, scene }) => {
  scene.stores.users.update(scene.owner.userId, { lastViewedBoard: scene.boardId });
  await storeToken(page, scene.owner.token);
  await page.goto('/');

  await expect(page.getByText('One tree')).toBeVisible();
  await expect(page).toHaveURL(`/${scene.boardId}/courtyard-garden`);
});

test("tells a stranger that a board is closed, and leads to the stranger's home", async ({ page, scene }) => {
  const stranger = await scene.signUp();
  await storeToken(page, stranger.token);
  await page.goto(`/${scene.boardId}`);

  await expect(page.getByRole('alertdialog')).toBeVisible();
  await page.keyboard.press('Escape');

  await expect(page).toHaveURL(new RegExp(`/${stranger.homeId}`));
  await expect(page.locator('.Main.editable')).toBeVisible();
});

test('lets a guest read a board by its link, and asks for a sign-in without it', async ({ page, scene }) => {
  const link = scene.seed.publish(scene.boardId);
  await page.goto(`/${scene.boardId}?p=${link.id}`);

  await expect(page.locator('.Main.not-editable').getByText('One tree')).toBeVisible();
  await expect(page).toHaveURL(`/${scene.boardId}/courtyard-garden?p=${link.id}`);
  await expect(page.getByRole('button', { name: 'Settings' })).toBeHidden();
  await expect(page.getByText('Made with').getByRole('link')).toHaveAttribute('href', /\/site$/);

  await page.goto(`/${scene.boardId}`);
  await expect(page).toHaveURL(`/login?from=%2F${scene.boardId}`);
  await expect(page.getByText('This board is private, or no longer published.')).toBeVisible();
});

for (const [name, route] of [
  ['the user', /api\/users\/me$/],
  ['the start data', /app-init/],
] as const) {
  test(`says so when ${name} cannot be loaded`, async ({ page, scene }) => {
    await storeToken(page, scene.owner.token);
    await page.route(route, (request) => request.fulfill({ status: 400, json: {} }));
    await page.goto(`/${scene.boardId}`);

    await expect(page.getByText('The application failed to load.')).toBeVisible();
  });
}

test('greets a visitor once, and never the owner', async ({ page, scene }) => {
  const content = { title: 'Courtyard garden', showWelcomeMessage: true, welcomeMessage: 'Mind the wet paint' };
  scene.seed.change(scene.boardId, { content });
  const address = `/${scene.boardId}?p=${scene.seed.publish(scene.boardId).id}`;
  await page.goto(address);

  await expect(page.getByRole('dialog')).toContainText('Mind the wet paint');
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.reload();
  await page.getByText('One tree').hover();
  await expect(page.getByRole('dialog')).toBeHidden();

  await page.evaluate(() => localStorage.clear());
  await storeToken(page, scene.owner.token);
  await page.goto(address);
  await page.getByText('One tree').click();
  await expect(page.getByRole('dialog')).toBeHidden();
});

test("paints the page in the board's colour, and gives it back on leaving", async ({ page, scene }) => {
  scene.seed.change(scene.boardId, { content: { background: { color: '#24423a', showGrid: false } } });
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);

  await expect(page.locator('.custom-bg-dark #canvas-viewport')).toHaveCSS('background-color', 'rgb(36, 66, 58)');
  await expect(page.locator('.CanvasGrid')).toHaveCount(0);

  await page.getByRole('link', { name: 'Home' }).click();
  await expect(page.locator('.CanvasGrid')).toBeVisible();
  await expect(page.locator('body:not(.custom-bg-dark) #canvas-viewport')).not.toHaveCSS(
    'background-color',
    'rgb(36, 66, 58)',
  );
});

test('the grip of a note can be seen on paper in the colour of a selection', async ({ page, scene }) => {
  const content = { textContent: 'Sky\nand\nsea', background: { color: '#2f63f7' } };
  scene.seed.add('CARD', scene.boardId, { location: onCanvas(scene.boardId, 50, 20), content });
  await visitBoard(page, scene);
  await getNote(page, 'Sky').click();

  const { channels } = await sharp(await page.locator('.ElementResizeHandle').screenshot()).stats();
  expect(channels[0]?.max).toBeGreaterThan(128);
});

test('on a zoomed page nothing shines through between the rows of the header', async ({ browser, scene }) => {
  const context = await browser.newContext({ viewport: { width: 1093, height: 516 }, deviceScaleFactor: 1.25 });
  const page = await visitBoard(await context.newPage(), scene);
  await page.mouse.move(500, 300);
  expect(await sharp(await page.screenshot()).stats()).toMatchObject({ isOpaque: true });
});

const isLight = (locator: Locator) =>
  locator.evaluate((node) => Number(getComputedStyle(node).color.match(/\d+/)) > 128);

for (const { theme, ground, isDark } of [
  { theme: 'light-theme', ground: '#24423a', isDark: true },
  { theme: 'dark-theme', ground: '#f6eed6', isDark: false },
]) {
  test(`on ${ground} titles and tools suit the board, and in a popup the ${theme}`, async ({ page, scene }) => {
    scene.seed.change(scene.boardId, { content: { title: 'Garden', background: { color: ground } } });
    await page.addInitScript((value) => localStorage.setItem('quorvine.theme', value), theme);
    await visitBoard(page, scene);

    expect(await isLight(page.locator('.CurrentBoardHeaderTitle'))).toBe(isDark);
    expect(await isLight(page.locator('.Toolbar .toolbar-image'))).toBe(isDark);
    expect(await isLight(page.locator('.Toolbar .element-line'))).toBe(isDark);

    await page.locator('.Toolbar').getByRole('button', { name: 'More' }).click();
    expect(await isLight(page.locator('.ToolbarPopup .toolbar-draw'))).toBe(!isDark);
    await page.keyboard.press('Escape');
    await page.keyboard.press('ControlOrMeta+,');
    await page.getByRole('dialog').getByText('Toolbar', { exact: true }).click();
    expect(await isLight(page.getByRole('dialog').locator('.toolbar-image'))).toBe(!isDark);

    await page.emulateMedia({ media: 'print' });
    expect(await isLight(page.locator('.CurrentBoardHeaderTitle')), 'the ink on white paper').toBe(false);
  });
}

test('the keyboard follows into a popup whose content loads late, and comes back out', async ({ page, scene }) => {
  const letArrive = await holdCode(page, /assets\/ViewPopupContent-/);
  await visitBoard(page, scene);
  const view = page.getByRole('button', { name: 'View', exact: true });
  await view.focus();
  await page.keyboard.press('Enter');
  await expect(page.locator('.ViewPopup')).toBeAttached();
  letArrive();
  await expect(page.getByRole('button', { name: 'Decrease' })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(view).toBeFocused();
});

test('a popup is not left empty once its code is there', async ({ page, scene }) => {
  await visitBoard(page, scene);
  await expect(async () => {
    await page.reload();
    const emptyFor = await page.getByRole('button', { name: 'Help' }).evaluate(async (button: HTMLElement) => {
      const nextFrame = () => new Promise(requestAnimationFrame);
      button.click();
      while (!document.querySelector('.HelpPopup')) await nextFrame();
      const start = performance.now();
      while (!document.querySelector('.HelpPopup')?.textContent) await nextFrame();
      return performance.now() - start;
    });
    expect(emptyFor).toBeLessThan(250);
  }).toPass({ timeout: 15_000 });
});

test('the sidebar does not hide what its buttons are called', async ({ page, scene }) => {
  scene.stores.users.update(scene.owner.userId, { flags: { favouritesSidebarPrototype: true } });
  await visitBoard(page, scene);
  await page.getByRole('button', { name: 'Help' }).hover();
  await expect(page.getByRole('tooltip')).toBeInViewport({ ratio: 1 });
});
