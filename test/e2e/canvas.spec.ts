import { test as base, expect, type Page } from '@playwright/test';
import { range } from 'es-toolkit';
import { GRID } from '#client/utils/grid/gridConstants.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { readSettings } from '#server/settings.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { enter } from './accounts.ts';
import { drag, waitForPaint } from './dragging.ts';
import { followRoute, waitForZoom } from './pageSteps.ts';

type Note = { lines: string[]; x: number; y: number };

// The service runs in this process, so that boards can be written straight into its database.
const test = base.extend<{ service: TestService }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads a fixture's needs from this pattern
  service: async ({}, use) => {
    const service = await startTestService({ pageDir: readSettings(process.env).pageDir });
    await use(service);
    await service.close();
  },
});

const note = (text: string, x: number, y: number): Note => ({ lines: [text], x, y });

async function openBoard(page: Page, service: TestService, notes: Note[]) {
  const account = await service.signUp();
  for (const { lines, x, y } of notes) {
    const content = lines.flatMap((text) => [{ type: 'hardBreak' }, { type: 'text', text }]).slice(1);
    service.seed.add('CARD', account.homeId, {
      location: onCanvas(account.homeId, x, y),
      content: { textContent: { type: 'doc', content: [{ type: 'paragraph', content }] } },
    });
  }
  await enter(page, service.origin, account);
  return account;
}

const getNote = (page: Page, text: string) =>
  page.locator('.CanvasElement', { has: page.getByText(text, { exact: true }) });
const getScroll = (page: Page) =>
  page.locator('#canvas-viewport').evaluate((node) => [node.scrollLeft, node.scrollTop]);

/** To a place given in grid units. */
const scrollTo = (page: Page, x: number, y: number) =>
  page.locator('#canvas-viewport').evaluate(
    async (node, place) => {
      const gridSize = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
      node.scrollTo(place.x * gridSize, place.y * gridSize);
      await new Promise(requestAnimationFrame);
    },
    { x, y },
  );

/** Gathers every place at which a frame shows the note. */
async function watchPlaces(page: Page, text: string) {
  const places = await getNote(page, text).evaluateHandle((node) => {
    const seen = new Set<string>();
    const look = () => {
      const { x, y } = node.getBoundingClientRect();
      seen.add(`${x},${y}`);
      requestAnimationFrame(look);
    };
    look();
    return seen;
  });
  return () => places.evaluate((seen) => [...seen]);
}

test('the canvas grows under a drop beyond its corner, and nothing else moves for anybody', async ({
  page,
  browser,
  service,
}) => {
  const account = await openBoard(page, service, [note('Moved', 20, 20), note('Still', 41, 31)]);
  const onlooker = await browser.newPage();
  await enter(onlooker, service.origin, account);
  const watched = [await watchPlaces(page, 'Still'), await watchPlaces(onlooker, 'Still')];
  const start = await getNote(page, 'Moved').boundingBox();
  const viewport = await page.locator('#canvas-viewport').boundingBox();
  if (!start || !viewport) throw new Error('The board is not on screen');

  // The note is held by its lower edge: at the viewport's very edge the pointer would make the canvas scroll.
  const grip = { x: start.x + start.width / 2, y: start.y + start.height - 4 };
  await drag(page, grip, { x: viewport.x + 60, y: viewport.y + 22 });
  for (const each of [page, onlooker]) {
    await expect.poll(async () => Math.min(...(await getScroll(each)))).toBeGreaterThan(0);
  }

  await page.keyboard.press('ControlOrMeta+z');
  for (const each of [page, onlooker]) {
    await expect.poll(() => getScroll(each)).toEqual([0, 0]);
    await expect.poll(() => getNote(each, 'Moved').boundingBox()).toEqual(start);
  }
  for (const getPlaces of watched) expect(await getPlaces()).toHaveLength(1);
});

test('a large board draws what is near the view, and opens again where it was left', async ({ page, service }) => {
  const notes = range(600).map((index) => note(`Note ${index}`, (index % 20) * 36, Math.floor(index / 20) * 20));
  const account = await openBoard(page, service, notes);
  await expect(getNote(page, 'Note 0')).toBeInViewport();

  await scrollTo(page, 500, 400);
  await expect(getNote(page, 'Note 435')).toBeInViewport();
  await expect(getNote(page, 'Note 0')).toHaveCount(0);
  expect(await page.locator('.CanvasElement').count()).toBeLessThan(150);
  const place = await getNote(page, 'Note 435').boundingBox();

  await page.reload();
  await expect.poll(() => getNote(page, 'Note 435').boundingBox()).toEqual(place);

  const otherBoardId = service.seed.add('BOARD', account.homeId, { content: { title: 'Other' } });
  await followRoute(page, `/${otherBoardId}`);
  await expect(page).toHaveTitle(/Other/);
  expect(await getScroll(page)).toEqual([0, 0]);
  await page.goBack();
  await expect.poll(() => getNote(page, 'Note 435').boundingBox()).toEqual(place);

  await getNote(page, 'Note 435').click();
  await page.keyboard.press('Delete');
  await scrollTo(page, 0, 0);
  await expect(getNote(page, 'Note 0')).toBeInViewport();
  await page.keyboard.press('Control+z');
  await expect(getNote(page, 'Note 435'), 'an undo shows what it brings back').toBeInViewport();
});

test('an undo stays where its change is seen, and else goes to one of the notes, on their own board', async ({
  page,
  service,
}) => {
  const account = await openBoard(page, service, [note('Here', 4, 4), note('West', 300, 600), note('North', 600, 300)]);
  await scrollTo(page, 270, 570);
  await getNote(page, 'West').click();
  await page.keyboard.press('ControlOrMeta+x');
  await scrollTo(page, 0, 0);
  await page.keyboard.press('ControlOrMeta+v');
  await expect(getNote(page, 'West')).toBeInViewport();
  await page.keyboard.press('ControlOrMeta+z');
  await expect(getNote(page, 'West')).toHaveCount(0);
  await waitForPaint(page);
  expect(await getScroll(page)).toEqual([0, 0]);

  await scrollTo(page, 270, 570);
  await getNote(page, 'West').click();
  await scrollTo(page, 570, 270);
  await getNote(page, 'North').click({ modifiers: ['Shift'] });
  await page.keyboard.press('Delete');
  await scrollTo(page, 0, 0);
  await page.keyboard.press('ControlOrMeta+z');
  await expect(page.getByText(/West|North/)).toBeInViewport();

  const innerId = service.seed.add('BOARD', account.homeId, { location: onCanvas(account.homeId, 300, 300) });
  for (const place of [4, 600]) service.seed.add('CARD', innerId, { location: onCanvas(innerId, place, place) });
  await scrollTo(page, 0, 0);
  await followRoute(page, `/${innerId}`);
  await page.locator('.CanvasElement .Card').click();
  await page.keyboard.press('Delete');
  await expect(page.locator('.CanvasElement')).toHaveCount(0);
  await page.goBack();
  await expect(getNote(page, 'Here')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+z');
  await expect(page).toHaveURL(new RegExp(innerId));
  await expect(page.locator('.CanvasElement .Card')).toBeInViewport();
  await waitForPaint(page);
  expect(await getScroll(page)).toEqual([0, 0]);
});

test('the keys scroll a board that has only been opened', async ({ page, service }) => {
  await openBoard(page, service, [note('Near', 10, 10), note('Far', 10, 300)]);
  await page.keyboard.press('PageDown');
  await expect.poll(async () => (await getScroll(page))[1]).toBeGreaterThan(500);
  await page.keyboard.press('End');
  await expect(getNote(page, 'Far')).toBeInViewport();

  await page.keyboard.press('Home');
  await expect.poll(() => getScroll(page)).toEqual([0, 0]);
  const place = await getNote(page, 'Near').boundingBox();
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.press('ArrowDown');
  await expect.poll(() => getNote(page, 'Near').boundingBox()).not.toEqual(place);
  expect(await getScroll(page), 'an arrow moves what is selected').toEqual([0, 0]);
});

test('another grid size keeps the corner of the view', async ({ page, service }) => {
  await openBoard(page, service, [note('Near', 10, 10), note('Far', 150, 100), note('Further', 500, 400)]);
  await scrollTo(page, 150, 100);
  await expect(getNote(page, 'Far')).toBeInViewport();
  await page.keyboard.press('ControlOrMeta+Shift+,');
  await expect.poll(() => getScroll(page)).toEqual([150 * GRID.SMALL.size, 100 * GRID.SMALL.size]);
});

test('a note that is being written stays while it is scrolled far away', async ({ page, service }) => {
  await openBoard(page, service, [note('Near', 10, 10), note('Far', 10, 900)]);
  await getNote(page, 'Near').click();
  await getNote(page, 'Near').click();
  await expect(page.locator('.Card :focus')).toBeAttached();

  await scrollTo(page, 0, 880);
  await expect(getNote(page, 'Far')).toBeInViewport();
  await expect(page.locator('.Card :focus')).toBeAttached();
});

test('a very tall note is drawn when the board opens far below its top', async ({ page, service }) => {
  const tall = { lines: range(200).map(() => 'Tall'), x: 5, y: 0 };
  await openBoard(page, service, [tall, note('Beside', 50, 370)]);
  await scrollTo(page, 0, 350);
  await page.reload();

  await expect(getNote(page, 'Beside')).toBeInViewport();
  await expect(page.locator('.CanvasElement', { hasText: 'Tall' })).toBeInViewport();
});

test('a swipe to the side of a trackpad does not leave the board', async ({ page, service }) => {
  await page.goto(service.origin);
  await openBoard(page, service, [note('Here', 4, 4)]);
  const address = page.url();
  await getNote(page, 'Here').hover();
  for (let step = 0; step < 30; step++) await page.mouse.wheel(-60, 0);
  await page.mouse.click(700, 600);
  await page.waitForTimeout(500);
  expect(page.url()).toBe(address);
});

test('Space and the middle button move the canvas by hand', async ({ page, service }) => {
  await openBoard(page, service, [note('Held', 40, 30), note('Far', 300, 200)]);
  const start = await getNote(page, 'Held').boundingBox();
  if (!start) throw new Error('The board is not on screen');
  const from = { x: start.x + 40, y: start.y + 20 };
  await page.mouse.move(from.x, from.y);

  await page.keyboard.down('Space');
  await page.mouse.down();
  await page.mouse.move(from.x - 200, from.y - 150, { steps: 3 });
  await page.mouse.up();
  await page.keyboard.up('Space');
  expect(await getScroll(page)).toEqual([200, 150]);

  await page.mouse.down({ button: 'middle' });
  await page.mouse.move(from.x - 100, from.y - 100, { steps: 3 });
  await page.mouse.up({ button: 'middle' });
  expect(await getScroll(page)).toEqual([100, 100]);

  // The hand has let go: the same press now picks the note.
  await page.mouse.click(from.x - 100, from.y - 100);
  await expect(page.locator('.Card.selected')).toHaveText('Held');

  // On Linux the release also pastes the words that were marked last. What is cut waits for a paste that is meant.
  await page.keyboard.press('Control+x');
  await expect(page.locator('.Card.selected')).toHaveCount(0);
  await page.mouse.click(700, 600, { button: 'middle' });
  await page.keyboard.press('Control+v');
  await expect(page.locator('.Card.selected')).toHaveText('Held');
  await expect(getNote(page, 'Held')).toHaveCount(1);

  // Zoomed out, the board can also be moved away from the corner, where nothing is left to scroll.
  await page.keyboard.press('Escape');
  await page.keyboard.press('z');
  await expect(getNote(page, 'Far')).toBeInViewport({ ratio: 1 });
  await waitForZoom(page);
  const fitted = await getNote(page, 'Held').boundingBox();
  if (!fitted) throw new Error('The fitted board is not on screen');
  await page.mouse.move(400, 400);
  await page.mouse.down({ button: 'middle' });
  await page.mouse.move(460, 430, { steps: 3 });
  await page.mouse.up({ button: 'middle' });
  const moved = { x: Math.round(fitted.x + 60), y: Math.round(fitted.y + 30) };
  await expect
    .poll(async () => {
      const box = await getNote(page, 'Held').boundingBox();
      return box && { x: Math.round(box.x), y: Math.round(box.y) };
    })
    .toEqual(moved);

  // A paste out of the menu bar comes without any key or button that the page would hear of.
  await expect(async () => {
    await page.evaluate(() => {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text/plain', 'By menu');
      document.activeElement?.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
    });
    await expect(getNote(page, 'By menu').first()).toBeVisible({ timeout: 500 });
  }).toPass();
});
