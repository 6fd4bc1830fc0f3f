import { readFile } from 'node:fs/promises';
import { PDFiumLibrary } from '@hyzyla/pdfium';
import { expect } from '@playwright/test';
import { range } from 'es-toolkit';
import sharp from 'sharp';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { createPng } from '#server/testing/sampleFiles.ts';
import { getBox } from './pageSteps.ts';
import { addNote, getNote, storeToken, test } from './scene.ts';

test('a new board is filled from a template, also in a second window', async ({ page, context, scene }) => {
  const { seed, owner } = scene;
  const boardId = seed.add('BOARD', owner.homeId, { meta: { creator: owner.userId, createdTime: Date.now() } });
  const second = await context.newPage();
  for (const window of [second, page]) {
    await storeToken(window, owner.token);
    await window.goto(`/${boardId}`);
    await expect(window.getByRole('button', { name: 'Empty board' })).toBeVisible();
  }

  await page.getByLabel('Search templates').fill('sprint');
  await page.getByRole('button', { name: 'Retrospective' }).click();
  await expect(page.getByText('Reviews within a day')).toBeVisible();
  await page.getByText('Keep example content').click();
  const column = page.locator('.Column', { hasText: 'What should we keep doing?' });
  const { x, y } = await getBox(column);
  await page.mouse.dblclick(x + 30, y + 90);
  expect(await page.evaluate(() => String(getSelection()))).toBe('');
  await page.getByRole('button', { name: 'Use this template' }).click();

  for (const window of [page, second]) {
    await expect(window.locator('.CanvasViewport').getByText('What should we keep doing?')).toBeVisible();
    await expect(window.getByText('Reviews within a day')).toHaveCount(0);
  }
  expect(await getBox(column), 'it stays where the preview was').toMatchObject({ x, y });
});

test('a presentation enlarges a note that can be written in, and can keep the board from being edited', async ({
  page,
  scene,
}) => {
  addNote(scene, 'Far below', 4, 300);
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);
  const layer = page.locator('.PresentationModeFocusLayer.active');
  const enlarged = layer.locator('.Card');

  async function present() {
    await page.getByRole('button', { name: 'Start presenting' }).click();
    await expect(page.getByRole('button', { name: 'Stop presenting' })).toBeVisible();
    await expect(page.locator('.AppHeader')).toBeHidden();
    // A key that comes in the same moment as the presentation may scroll nothing.
    await expect(async () => {
      await page.keyboard.press('End');
      await expect(getNote(page, 'Far below')).toBeInViewport({ timeout: 1000 });
    }).toPass();
    await page.keyboard.press('Home');
    await getNote(page, 'One tree').click();
    expect((await enlarged.boundingBox())?.width).toBeGreaterThan(700);
  }

  await page.getByRole('button', { name: 'Unsorted' }).click();
  await page.getByRole('heading', { name: 'Unsorted' }).click();
  await page.getByRole('button', { name: 'View', exact: true }).click();
  await present();
  await page.keyboard.press('PageDown');
  await enlarged.click();
  await enlarged.click();
  await expect(enlarged.locator('[contenteditable="true"]')).toBeFocused();
  await page.keyboard.press('ControlOrMeta+End');
  await page.keyboard.type(' and a pond');
  await page.keyboard.press('Escape');
  await expect(enlarged).toHaveText('One tree and a pond');
  await page.keyboard.press('Escape');
  await expect(page.locator('.FocusModeElement')).toHaveCount(0);
  await expect(getNote(page, 'One tree and a pond')).toBeInViewport();
  await page.getByRole('button', { name: 'Stop presenting' }).click();

  await page.getByRole('button', { name: 'View', exact: true }).click();
  await page.getByRole('region', { name: 'While presenting' }).getByText('Prevent editing').click();
  await present();
  await expect(page.locator('.Main.not-editable')).toBeVisible();
  await enlarged.click();
  await enlarged.click();
  await expect(page.locator('[contenteditable="true"]')).toHaveCount(0);
  await expect(page.locator('.Toast')).toHaveCount(0);
  await layer.click({ position: { x: 5, y: 5 } });
  await expect(page.locator('.FocusModeElement')).toHaveCount(0);

  await page.getByRole('button', { name: 'Stop presenting' }).click();
  await expect(page.locator('.Main.editable')).toBeVisible();
});

test('a visitor exports a picture of a whole board that lies inside the published one', async ({ page, scene }) => {
  test.slow();
  // The view of a sound file is loaded late, and so is its sound.
  scene.seed.add('FILE', scene.boardId, {
    location: onCanvas(scene.boardId, 300, 200),
    content: {
      file: { url: 'http://files.test/storage/a/rain.wav', filename: 'rain.wav', mime: 'audio/wav', size: 9 },
    },
  });
  const link = scene.seed.publish(scene.owner.homeId);
  await page.goto(`/${scene.boardId}?p=${link.id}`);
  await page.getByRole('button', { name: 'Export' }).click();
  await page.getByText('High quality').click();
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'PNG image' }).click(),
  ]);

  expect(download.suggestedFilename()).toBe('Courtyard garden.png');
  const picture = sharp(await readFile(await download.path()));
  const { width, height } = await picture.metadata();
  const farCorner = await picture.extract({ left: width - 320, top: height - 100, width: 320, height: 100 }).toBuffer();
  expect(width).toBeGreaterThan(300 * 8);
  expect((await sharp(farCorner).stats()).channels[0]?.min).toBeLessThan(128);
});

test('a board in any script becomes a PDF document, with its name and its pictures as they are', async ({
  page,
  scene,
}) => {
  const { seed, stores, boardId } = scene;
  addNote(scene, 'שלום עולם', 4, 40);
  const task = { textContent: convertSimpleStringToTiptapContent('Dig'), isComplete: true };
  seed.add('TASK', boardId, { location: onCanvas(boardId, 50, 40), content: task });
  const stored = { filesOrigin: 'http://files.test', name: 'tower.png', contentType: 'image/png' };
  const image = { original: await stores.storage.add(await createPng(300, 900), stored) };
  for (const y of [60, 80]) seed.add('IMAGE', boardId, { location: onCanvas(boardId, 4, y), content: { image } });
  const soleRow = { tableContent: { data: [[{ value: 'Beech' }]], colWidthsGU: [10] } };
  seed.add('TABLE', boardId, { location: onCanvas(boardId, 4, 70), content: soleRow });
  const cells = ['Name', 'Oak', 'Elm', 'Ash'].map((value) => [{ value }]);
  for (const y of range(100, 140)) {
    const content = { tableContent: { data: cells, colWidthsGU: [10] } };
    seed.add('TABLE', boardId, { location: onCanvas(boardId, 4, y), content });
  }
  stores.users.update(scene.owner.userId, { settings: { languagePreference: 'zh-CN' } });
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);
  await page.getByRole('button', { name: 'Export' }).click();
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'PDF', exact: true }).click(),
  ]);

  const file = await readFile(await download.path());
  expect(file.toString('latin1')).toContain('/Title (Courtyard garden)');
  expect(file.toString('latin1'), 'Chinese characters look Chinese, not Japanese').toContain('/Lang (zh-CN)');
  expect(file.toString('latin1'), 'a ticked box is no emoji, which has a font of this kind').not.toContain('/Type3');
  const [page1, ...others] = (await (await PDFiumLibrary.init()).loadDocument(file)).pages();
  expect(page1.getText()).toContain('שלום עולם');
  expect(page1.getText(), 'a sole row does not wait for what follows its table').toContain('Beech');
  for (const other of others) expect(other.getText(), 'no first row stays behind alone').not.toMatch(/^Oak/);

  const { data, width } = await page1.render({ scale: 1, render: 'bitmap' });
  const isTeal = (pixel: number) => Math.abs((data[4 * pixel] ?? 0) - (data[4 * pixel + 2] ?? 0)) > 100;
  const teal = Array.from({ length: data.length / 4 }, (_, pixel) => pixel).filter(isTeal);
  const rows = new Set(teal.map((pixel) => Math.floor(pixel / width)));
  const columns = new Set(teal.map((pixel) => pixel % width));
  expect(rows.size / columns.size).toBeCloseTo(3, 1);
});

test('a PDF of the board as it is laid out bears its name, and has the numbers of its reader', async ({
  browser,
  scene,
}) => {
  const tableContent = { data: [[{ value: '=5/2' }]], colWidthsGU: [12] };
  scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 4, 40), content: { tableContent } });
  const page = await browser.newPage({ baseURL: scene.origin, locale: 'de-DE' });
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);
  await page.getByRole('button', { name: 'Export' }).click();
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'One-page PDF' }).click(),
  ]);
  const file = await readFile(await download.path());
  expect(file.toString('latin1')).toContain('/Title (Courtyard garden)');
  expect(file.toString('latin1')).toContain('/Lang (de-DE)');
  expect((await (await PDFiumLibrary.init()).loadDocument(file)).getPage(0).getText()).toContain('2,5');
});
