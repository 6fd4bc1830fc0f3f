import { expect, type Page } from '@playwright/test';
import sharp from 'sharp';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { drag } from './dragging.ts';
import { dropFiles } from './dropFiles.ts';
import { getBox } from './pageSteps.ts';
import { addNote, getNote, join, test, visitBoard } from './scene.ts';

const LINES = ' and the rest of this note is long enough to need three more lines, so that it grows over all below it';

async function openAtEnd(page: Page, name: string) {
  const note = getNote(page, name);
  await note.click();
  await note.click();
  await expect(note.locator('[contenteditable="true"]')).toBeFocused();
  await page.keyboard.press('ControlOrMeta+End');
}

async function typeInto(page: Page, name: string) {
  await openAtEnd(page, name);
  await page.keyboard.type(LINES, { delay: 10 });
}

const readTops = async (page: Page, names: string[]) =>
  Promise.all(names.map(async (name) => Math.round((await getBox(getNote(page, name))).y)));

test('a note that two people push at once ends below both, for both', async ({ browser, scene }) => {
  const names = ['Upper', 'Middle', 'Lowest'];
  for (const [index, name] of names.entries()) addNote(scene, name, 60, 4 + index * 6);
  const [ann, bob] = [await join(browser, scene, 'Ann'), await join(browser, scene, 'Bob')];
  await Promise.all([typeInto(ann, 'Upper'), typeInto(bob, 'Middle')]);

  await expect(async () => {
    for (const page of [ann, bob]) {
      const [upper, middle, lowest] = await Promise.all(names.map((name) => getBox(getNote(page, name))));
      expect(middle.height).toBeGreaterThan(1.5 * lowest.height);
      expect(middle.y).toBeGreaterThanOrEqual(upper.y + upper.height - 1);
      expect(lowest.y).toBeGreaterThanOrEqual(middle.y + middle.height - 1);
    }
    expect(await readTops(ann, names)).toEqual(await readTops(bob, names));
  }).toPass();
});

test('words that an undo brings back after the writing have their room again', async ({ page, scene }) => {
  const id = addNote(scene, 'Upper', 60, 4);
  addNote(scene, 'Lower', 60, 10);
  await visitBoard(page, scene);
  const upper = page.locator(`[data-element-id="${id}"] .Card`);
  const lower = getNote(page, 'Lower');
  const { y: top } = await getBox(lower);
  await typeInto(page, 'Upper');
  await expect.poll(async () => (await getBox(lower)).y).toBeGreaterThan(top);

  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.press('Backspace');
  await expect.poll(async () => (await getBox(lower)).y).toBe(top);
  await page.keyboard.press('Escape');
  await page.keyboard.press('ControlOrMeta+z');
  await expect(upper).toHaveText(`Upper${LINES}`);
  await expect(async () => {
    const { y, height } = await getBox(upper);
    expect((await getBox(lower)).y).toBeGreaterThan(y + height);
  }).toPass();
});

test('a note that is laid on a picture stays there, and travels with it', async ({ page, scene }) => {
  addNote(scene, 'Upper', 46, 18);
  addNote(scene, 'Label', 60, 4);
  await visitBoard(page, scene);
  const data = await sharp({ create: { width: 600, height: 500, channels: 3, background: 'teal' } })
    .png()
    .toBuffer();
  await dropFiles(page, [{ name: 'pond', type: 'image/png', data }], 620, 305);
  await expect
    .poll(() => scene.stores.elements.getChildren(scene.boardId).at(-1)?.content?.image?.regular)
    .toBeTruthy();

  const picture = page.locator('.CanvasElement .Image');
  const { x, y } = await getBox(picture);
  await drag(page, getNote(page, 'Label'), { x: x + 150, y: y + 80 });
  const readPlaces = async () => [(await getBox(picture)).y, (await getBox(getNote(page, 'Label'))).y];
  // Neighbours that two people have pushed at once are looked at after a moment of rest.
  await page.waitForTimeout(800);
  const laid = await readPlaces();
  expect(laid).toEqual([y, expect.closeTo(y + 57, -1)]);

  // At once: a pause in the typing, as on a busy machine, would need a second undo.
  await openAtEnd(page, 'Upper');
  await page.keyboard.insertText(LINES);
  await expect.poll(async () => (await readPlaces())[0]).toBeGreaterThan(laid[0]);
  const [pictureY, labelY] = await readPlaces();
  expect(labelY - pictureY).toBe(laid[1] - laid[0]);
  await page.keyboard.press('Escape');
  await page.keyboard.press('ControlOrMeta+z');
  await expect.poll(readPlaces).toEqual(laid);
});

test('a note that lies on a column stays there when that becomes a board and, by an undo, a column again', async ({
  browser,
  page,
  scene,
}) => {
  const { seed, boardId } = scene;
  const columnId = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 50, 4), content: { title: 'Plants' } });
  for (const score of [1, 2, 3]) seed.add('CARD', columnId, { location: inList(columnId, score) });
  addNote(scene, 'Label', 70, 14);
  await visitBoard(page, scene);
  const colleague = await join(browser, scene, 'Ann');
  await getNote(colleague, 'Label').click();
  const [start] = await readTops(page, ['Label']);
  await colleague.keyboard.press('Shift+ArrowUp');
  await expect.poll(async () => (await readTops(page, ['Label']))[0]).toBeLessThan(start);
  const laid = await readTops(page, ['Label']);

  const column = page.locator('.column-title', { hasText: 'Plants' });
  await column.click({ button: 'right', position: { x: 10, y: 10 } });
  await page.getByText('Convert to board').click();
  await expect(page.locator('.board-tile', { hasText: 'Plants' })).toBeVisible();
  await page.waitForTimeout(800);
  expect(await readTops(page, ['Label'])).toEqual(laid);
  await page.keyboard.press('ControlOrMeta+z');
  await expect(column).toBeVisible();
  await page.waitForTimeout(800);
  expect(await readTops(page, ['Label'])).toEqual(laid);
});

test('the first note that becomes a swatch moves the note below', async ({ page, scene }) => {
  addNote(scene, 'Lower', 4, 10);
  await visitBoard(page, scene);
  const [before] = await readTops(page, ['Lower']);
  await openAtEnd(page, 'One tree');
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type('#0a0\n');
  await expect.poll(async () => (await readTops(page, ['Lower']))[0]).toBeGreaterThan(before);
});

test('the first reaction moves the note below, and a colleague closes no picker', async ({ browser, page, scene }) => {
  addNote(scene, 'Upper', 60, 10);
  addNote(scene, 'Lower', 60, 16);
  await visitBoard(page, scene);
  const colleague = await join(browser, scene, 'Ann');

  await getNote(page, 'Upper').click();
  await page.getByRole('button', { name: 'Reaction', exact: true }).click();
  const [, before] = await readTops(page, ['Upper', 'Lower']);
  await page.getByRole('button', { name: 'thumbs up' }).click();
  await expect.poll(async () => (await readTops(page, ['Lower']))[0]).toBeGreaterThan(before);

  await getNote(colleague, 'One tree').click();
  await colleague.keyboard.press('Shift+ArrowDown');
  const [moved] = await readTops(colleague, ['One tree']);
  await expect.poll(() => readTops(page, ['One tree'])).toEqual([moved]);
  await expect(page.locator('.ReactionPopup')).toBeVisible();
});
