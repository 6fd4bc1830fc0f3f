import type { Page } from '@playwright/test';
import { range } from 'es-toolkit';
import { signUp } from '#server/testing/apiClient.ts';
import { seedNotes } from '../support/seedNotes.ts';
import { enter } from './accounts.ts';
import { drag, reachTool } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { openInbox } from './inboxJourney.ts';
import { getBox, waitForZoom } from './pageSteps.ts';

type Point = { x: number; y: number };

const NOTES = [
  { text: 'Near', x: 10, y: 10 },
  { text: 'Middle of it', x: 60, y: 40 },
  { text: 'Far', x: 400, y: 250 },
];

async function openBoard(page: Page, origin: string, notes = NOTES) {
  const account = await signUp(origin);
  await seedNotes(origin, account, notes);
  await enter(page, origin, account);
  await expect(page.locator('.Card').first()).toBeVisible();
}

const getNote = (page: Page, text: string) => page.locator('.Card', { has: page.getByText(text, { exact: true }) });
const getViewButton = (page: Page) => page.getByRole('button', { name: 'View', exact: true });

const expectNear = (page: Page, text: string, place: Point, tolerance = 1) =>
  expect(async () => {
    const { x, y } = await getBox(getNote(page, text));
    expect(Math.abs(x - place.x)).toBeLessThanOrEqual(tolerance);
    expect(Math.abs(y - place.y)).toBeLessThanOrEqual(tolerance);
  }).toPass({ timeout: 15_000 });

async function expectZoom(page: Page, text: string | RegExp) {
  await expect(getViewButton(page)).toHaveText(text);
  await waitForZoom(page);
}

async function turnWheel(page: Page, { x, y }: Point, deltaY: number) {
  await page.mouse.move(x, y);
  await page.keyboard.down('Control');
  await page.mouse.wheel(0, deltaY);
  await page.keyboard.up('Control');
}

test('the wheel keeps the point under the pointer, and stops at full size', async ({ page, service }) => {
  await openBoard(page, service.origin);
  const start = await getBox(getNote(page, 'Middle of it'));

  for (const [deltaY, text] of [
    [200, '50%'],
    [-200, '75%'],
    [-200, '100%'],
    [-400, '200%'],
  ] as const) {
    await turnWheel(page, start, deltaY);
    await expectZoom(page, text);
    await expectNear(page, 'Middle of it', start, 2);
  }

  await page.keyboard.press('ControlOrMeta+-');
  await expectZoom(page, '150%');
  await page.keyboard.press('ControlOrMeta+0');
  await expectZoom(page, 'View');
});

test('two fingers zoom about their middle, and take the board along', async ({ browser, service }) => {
  const page = await browser.newPage({ hasTouch: true, viewport: { width: 1440, height: 900 } });
  await openBoard(page, service.origin);
  const { x, y } = await getBox(getNote(page, 'Middle of it'));
  const devTools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove', reach: number, shift = 0) =>
    devTools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: [
        { x: x + shift - reach, y: y + shift + reach },
        { x: x + shift + reach, y: y + shift - reach },
      ],
    });

  await touch('touchStart', 50);
  // By here the fingers have told that they pinch, and the zoom starts from their span.
  await touch('touchMove', 60);
  await touch('touchMove', 90, 30);
  await touch('touchMove', 120, 70);
  await devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await expectZoom(page, '200%');
  await expectNear(page, 'Middle of it', { x: x + 70, y: y + 70 }, 2);
});

for (const [deltaY, text, scale] of [
  [200, '50%', 0.5],
  [-400, '200%', 2],
] as const) {
  test(`notes are written, edited and moved at ${text}`, async ({ page, service }) => {
    await openBoard(page, service.origin);
    await turnWheel(page, await getBox(getNote(page, 'Middle of it')), deltaY);
    await expectZoom(page, text);
    const gridStep = 10 * scale;

    await page.mouse.dblclick(400, 560);
    await expect(page.locator('.Card :focus')).toBeAttached();
    await page.keyboard.type('New');
    await page.keyboard.press('Escape');
    await expectNear(page, 'New', { x: 400, y: 560 }, gridStep);

    await getNote(page, 'Middle of it').click();
    const wordStart = await page.getByText('Middle of it').evaluate((node) => {
      const letter = new Range();
      letter.selectNodeContents(node);
      letter.setStart(document.createTreeWalker(node, NodeFilter.SHOW_TEXT).nextNode() ?? node, 'Middle '.length);
      const { x, y, height } = letter.getBoundingClientRect();
      return { x, y: y + height / 2 };
    });
    await page.mouse.click(wordStart.x, wordStart.y);
    await expect(page.locator('.Card :focus')).toBeAttached();
    await page.keyboard.type('part ');
    await page.keyboard.press('Escape');
    const still = await getBox(getNote(page, 'Middle part of it'));

    // On the zoomed-out board the note lands before the corner of the document, and moves the origin.
    const from = await getBox(getNote(page, 'New'));
    await drag(page, { x: from.x + 20, y: from.y + 10 }, { x: 170, y: 170 });
    await expectNear(page, 'New', { x: 150, y: 160 }, gridStep);
    await expectNear(page, 'Middle part of it', still);

    await page.keyboard.press('ControlOrMeta+z');
    await expectNear(page, 'New', from);
    await expectNear(page, 'Middle part of it', still);
  });
}

test('zoom to fit shows everything and goes back; the overview goes where it is clicked', async ({ page, service }) => {
  await openBoard(page, service.origin);
  const start = await getBox(getNote(page, 'Near'));

  await page.keyboard.press('z');
  for (const { text } of NOTES) await expect(getNote(page, text)).toBeInViewport({ ratio: 1 });
  await expectZoom(page, /^\d\d%$/);
  await page.keyboard.press('z');
  await expect.poll(() => getBox(getNote(page, 'Near'))).toEqual(start);

  await getViewButton(page).click();
  await page.getByRole('button', { name: 'Overview' }).click();
  await expect(getNote(page, 'Far')).toBeInViewport({ ratio: 1 });
  await expectZoom(page, /^\d\d%$/);
  const far = await getBox(getNote(page, 'Far'));
  await page.mouse.dblclick(far.x - 40, far.y);
  await expectZoom(page, '100%');
  await expect(page.locator('.Card :focus')).toHaveCount(0);
  await expect(getNote(page, 'Far')).toBeInViewport({ ratio: 1 });

  const place = await getBox(getNote(page, 'Far'));
  await page.reload();
  await expect.poll(() => getNote(page, 'Far').boundingBox()).toEqual(place);

  await getViewButton(page).click();
  await page.getByRole('button', { name: 'Overview' }).click();
  await drag(page, await reachTool(page, 'card'), { x: 700, y: 300 });
  await expect(page.locator('.Card :focus')).toBeVisible();
});

test('a board that is shown as a whole stays so in a larger window', async ({ page, service }) => {
  await openBoard(page, service.origin);
  await page.keyboard.press('z');
  await expectZoom(page, '34%');
  await page.setViewportSize({ width: 1900, height: 1200 });
  await expectZoom(page, /^4\d%$/);
  for (const { text } of NOTES) await expect(getNote(page, text)).toBeInViewport({ ratio: 1 });
});

test('nothing moves when "Unsorted" is closed beside the end of a zoomed-out board', async ({ page, service }) => {
  await openBoard(page, service.origin);
  for (const [deltaY, text] of [
    [200, '50%'],
    [1000, /^[23]\d%$/],
  ] as const) {
    await openInbox(page);
    await turnWheel(page, { x: 500, y: 400 }, deltaY);
    await expectZoom(page, text);
    await page.locator('#canvas-viewport').evaluate((viewport) => viewport.scrollTo(viewport.scrollWidth, 1000));
    await expect(getNote(page, 'Far')).toBeInViewport();
    const place = await getBox(getNote(page, 'Far'));
    await page.locator('.close-inbox button').click();
    await expect(page.getByRole('heading', { name: 'Unsorted' })).toBeHidden();
    await waitForZoom(page);
    await expectNear(page, 'Far', place);
  }
});

test('a crowd of tiny notes is only sketched, and each can still be picked up', async ({ page, service }) => {
  const notes = range(600).map((index) => ({ text: `N${index}`, x: (index % 20) * 36, y: Math.floor(index / 20) * 6 }));
  await openBoard(page, service.origin, notes);
  await page.keyboard.press('z');
  await expectZoom(page, /^\d\d%$/);
  await expect(page.locator('.Card')).toHaveCount(0);

  const sketches = await page.locator('.NoteSketches > g').boundingBox();
  const first = { x: (sketches?.x ?? 0) + 20, y: (sketches?.y ?? 0) + 4 };
  await page.mouse.move(first.x, first.y);
  const from = await getBox(getNote(page, 'N0'));
  await drag(page, first, { x: first.x + 100, y: first.y - 100 });
  await expectNear(page, 'N0', { x: from.x + 100, y: from.y - 100 }, 3);
});
