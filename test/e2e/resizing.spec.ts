import type { Page } from '@playwright/test';
import { signUp } from '#server/testing/apiClient.ts';
import { seedNotes } from '../support/seedNotes.ts';
import { enter } from './accounts.ts';
import { expect, test } from './fixtures.ts';
import { getBox } from './pageSteps.ts';

const NOTES = [
  { text: 'Upper', x: 10, y: 10 },
  { text: 'Middle', x: 10, y: 18 },
  { text: 'Lower', x: 10, y: 26 },
  { text: 'Aside', x: 70, y: 18 },
];

const getNote = (page: Page, text: string) => page.locator('.Element[data-element-id]', { hasText: text });

const getBoxes = (page: Page) => Promise.all(NOTES.map(({ text }) => getBox(getNote(page, text))));

const getTop = async (page: Page, text: string) => (await getBox(getNote(page, text))).y;

async function pullGrip(page: Page, x: number, y: number) {
  const grip = await getBox(page.locator('.ElementResizeHandle'));
  const from = { x: grip.x + grip.width / 2, y: grip.y + grip.height / 2 };
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  await page.mouse.move(from.x + x, from.y + y, { steps: 5 });
}

let onlooker: Page;

test.beforeEach(async ({ page, browser, service }) => {
  const account = await signUp(service.origin);
  await seedNotes(service.origin, account, NOTES);
  onlooker = await browser.newPage({ viewport: page.viewportSize() });
  await Promise.all([enter(page, service.origin, account), enter(onlooker, service.origin, account)]);
});

test.afterEach(() => onlooker.close());

test('a resize moves the notes below, for both people, and one undo takes it all back', async ({ page }) => {
  const before = await getBoxes(page);
  const upper = getNote(page, 'Upper');
  const { x, y, width, height } = await getBox(upper);
  await upper.click();
  await pullGrip(page, 120, 150);
  await expect(upper).toHaveClass(/resizing/);
  await page.mouse.up();

  const resized = await getBox(upper);
  expect(resized).toMatchObject({ x, y });
  expect(Math.abs(resized.width - width - 120)).toBeLessThanOrEqual(5);
  expect(Math.abs(resized.height - height - 150)).toBeLessThanOrEqual(5);
  expect(await getTop(page, 'Middle')).toBeGreaterThan(y + resized.height);
  expect(await getTop(page, 'Lower')).toBeGreaterThan((await getTop(page, 'Middle')) + height);
  expect(await getBox(getNote(page, 'Aside'))).toEqual(before[3]);
  await expect(upper.locator('.Card')).toHaveClass(/selected-single/);
  await expect(upper.locator('.Card')).not.toHaveClass(/editing/);
  const after = await getBoxes(page);
  await expect.poll(() => getBoxes(onlooker)).toEqual(after);

  await page.keyboard.press('ControlOrMeta+z');
  await expect.poll(() => getBoxes(page)).toEqual(before);
  await expect.poll(() => getBoxes(onlooker)).toEqual(before);
  await page.keyboard.press('ControlOrMeta+Shift+z');
  await expect.poll(() => getBoxes(page)).toEqual(after);

  await page.locator('.ElementResizeHandle').dblclick();
  await expect.poll(() => getBoxes(page)).toEqual(before);
});

test('Escape calls a resize off and leaves the note selected', async ({ page }) => {
  const before = await getBoxes(page);
  await getNote(page, 'Upper').click();
  await pullGrip(page, 200, 200);
  await page.keyboard.press('Escape');
  await page.mouse.up();
  expect(await getBoxes(page)).toEqual(before);
  await expect(page.locator('.ElementResizeHandle')).toBeVisible();
});

test('typing pushes the notes below and lets them back; undoing the text undoes the push', async ({ page }) => {
  const before = await getBoxes(page);
  const [upper, lowerTop] = [getNote(page, 'Upper'), await getTop(page, 'Lower')];
  const words = ' and enough further words to fill a second line of the note';
  async function addWords() {
    await page.keyboard.press('Enter');
    await expect(upper.locator('[contenteditable="true"]')).toBeFocused();
    await page.keyboard.insertText(words);
    await expect.poll(() => getTop(onlooker, 'Lower')).toBeGreaterThan(lowerTop);
  }

  await upper.click();
  await addWords();
  await page.keyboard.press('Escape');
  const after = await getBoxes(page);
  await expect.poll(() => getBoxes(onlooker)).toEqual(after);
  await page.keyboard.press('ControlOrMeta+z');
  await expect.poll(() => getBoxes(onlooker)).toEqual(before);

  await addWords();
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.insertText('Upper');
  await expect.poll(() => getBoxes(page)).toEqual(before);
});

test('a note added with the command key makes room for itself', async ({ page }) => {
  await getNote(page, 'Upper').click();
  await page.keyboard.press('ControlOrMeta+Enter');
  const added = await getBox(page.locator('.Card.editing'));
  await expect.poll(() => getTop(page, 'Middle')).toBeGreaterThan(added.y + added.height);
});
