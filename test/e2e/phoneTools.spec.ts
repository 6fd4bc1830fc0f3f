import { devices, expect } from '@playwright/test';
import { range } from 'es-toolkit';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getBox, holdCode } from './pageSteps.ts';
import { getNote, storeToken, test, visitBoard } from './scene.ts';

const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
test.use({ ...phone, viewport: { width: 390, height: 800 } });

test('a sketch is made, drawn, taken back and presented on a phone', async ({ page, scene }) => {
  await visitBoard(page, scene);
  const browser = await page.context().newCDPSession(page);
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap();

  async function drag(...[[x, y], ...path]: [number, number][]) {
    await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
    for (const [toX, toY] of path) {
      await browser.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x: toX, y: toY }] });
    }
    await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  }

  const before = await getBox(getNote(page, 'One tree'));
  await tap('Add');
  const tool = page.locator('#element-tool-sketch');
  await tool.tap({ trial: true });
  const { x, y } = await getBox(tool);
  // The finger holds the sketch by its middle, so that much of it would lie beyond the edge.
  await drag([x + 30, y + 30], [x + 30, y - 20], [x + 30, y - 60], [40, 480], [41, 480]);
  await expect(page.locator('.Sketch')).toBeVisible();
  expect((await getBox(page.locator('.Sketch'))).x).toBeGreaterThanOrEqual(0);
  expect(await getBox(getNote(page, 'One tree'))).toEqual(before);

  await tap('Draw');
  const paper = await getBox(page.locator('.FramedDrawingEditor .frame'));
  // A finger that is still moving when it lifts, as in a quick stroke, must not cost the next tap its effect.
  await drag(...range(8).map((step): [number, number] => [paper.x + 40 + step * 15, paper.y + 40 + step * 10]));
  await tap('Save');
  const strokes = page.locator('.Sketch .DrawingSvg path');
  await expect(strokes).toHaveCount(1);
  await tap('Done');
  await tap('Undo');
  await expect(strokes).toHaveCount(0);
  await tap('Redo');
  await expect(strokes).toHaveCount(1);

  await tap('More');
  await tap('Present');
  await tap('Start presenting');
  await expect(page.getByRole('button', { name: 'Stop presenting' })).toBeVisible();
  await expect(page.locator('#toolbar')).toBeHidden();
  await getNote(page, 'One tree').tap();
  await expect(page.locator('.PresentationModeFocusLayer.active')).toContainText('One tree');
  await page.touchscreen.tap(195, 20);
  await tap('Stop presenting');
  await expect(page.locator('#toolbar')).toBeVisible();
});

test('a picture is cropped from its right side on a phone', async ({ page, scene }) => {
  const content = { image: { original: '/favicon.svg', width: 1600, height: 1200 } };
  const id = scene.seed.add('IMAGE', scene.boardId, { location: onCanvas(scene.boardId, 4, 14), content });
  await storeToken(page, scene.owner.token);
  await page.goto(`/element/${id}?editing-image`);
  await expect(page.locator('.grip[data-grip="e"]')).toBeInViewport({ ratio: 1 });
});

test("a long line's label rises above the keyboard when it is written", async ({ page, scene }) => {
  const content = { start: { x: 0, y: 0 }, end: { x: 25, y: 110 }, lineLabelEnabled: true, lineLabel: 'leads to' };
  scene.seed.add('LINE', scene.boardId, { location: onCanvas(scene.boardId, 4, 12), content });
  await visitBoard(page, scene);
  const label = page.locator('.LineLabel');
  await label.tap();
  await label.tap();
  await expect(label.locator('[contenteditable]')).toBeFocused();
  await page.evaluate(() => dispatchEvent(Object.assign(new Event('keyboardDidShow'), { keyboardHeight: 336 })));
  await expect.poll(async () => (await getBox(label)).y).toBeLessThan(350);
});

test('on a phone that lies on its side, the way back makes room for the text that is written', async ({
  page,
  scene,
}) => {
  await page.setViewportSize({ width: 800, height: 360 });
  await visitBoard(page, scene);
  const back = page.getByRole('button', { name: 'Home' });
  await expect(back).toBeVisible();
  const note = getNote(page, 'One tree');
  await note.tap();
  await note.tap();
  await expect(note.locator('[contenteditable="true"]')).toBeFocused();
  // What listens to the keyboard comes a little after the board.
  await expect(async () => {
    await page.evaluate(() => dispatchEvent(Object.assign(new Event('keyboardDidShow'), { keyboardHeight: 190 })));
    await expect(back).toBeHidden({ timeout: 500 });
  }).toPass();
});

const LONG_TEXT = {
  type: 'doc',
  content: range(60).map(() => ({ type: 'paragraph', content: [{ type: 'text', text: 'Oak' }] })),
};

test('the first tap in a long note puts the caret where it falls, though the keyboard moves the note before that', async ({
  page,
  scene,
}) => {
  const location = onCanvas(scene.boardId, 4, 14);
  scene.seed.add('CARD', scene.boardId, { location, content: { textContent: LONG_TEXT } });
  const letEditorArrive = await holdCode(page, /editorCore/);
  await visitBoard(page, scene);
  const note = getNote(page, 'Oak');
  const line = note.locator('p').nth(12);
  await note.locator('p').first().tap();
  await expect(note).toHaveClass(/selected/);
  const { x, y } = await getBox(line);
  await page.touchscreen.tap(x + 20, y + 10);
  await page.evaluate(() => dispatchEvent(Object.assign(new Event('keyboardDidShow'), { keyboardHeight: 336 })));
  await expect.poll(async () => (await getBox(line)).y).toBeLessThan(y - 200);

  letEditorArrive();
  await expect(note.locator('[contenteditable="true"]')).toBeFocused();
  await page.keyboard.type('s');
  await expect(line).toContainText('s');
});

test('the first tap in a long document puts the caret where it falls', async ({ page, scene }) => {
  const location = onCanvas(scene.boardId, 4, 14);
  scene.seed.add('DOCUMENT', scene.boardId, { location, content: { textContent: LONG_TEXT } });
  await visitBoard(page, scene);
  await page.locator('.Document .icon-container').tap();
  await page.getByRole('button', { name: 'Open', exact: true }).tap();
  const line = page.locator('.MobileDocumentSheet p').nth(9);
  await line.tap();
  await expect(page.locator('.MobileDocumentSheet [contenteditable="true"]')).toBeFocused();
  await page.keyboard.type('s');
  await expect(line).toContainText('s');
});

test('the desktop view fits a phone, and leads home and back to the phone view', async ({ page, scene }) => {
  await visitBoard(page, scene);
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap();
  await tap('More');
  await tap('Settings');
  await tap('Switch to desktop view');

  const contents = { Export: 'The board as it looks', Notifications: /^If you share/, Search: 'Recently viewed' };
  for (const [name, text] of Object.entries(contents)) {
    await tap(name);
    await expect(page.locator('.AppHeader .PopupPanel').getByText(text)).toBeInViewport({ ratio: 1 });
    await page.keyboard.press('Escape');
  }
  await tap('Board menu');
  await page.keyboard.press('Escape');
  await page.getByRole('link', { name: 'Home' }).tap();
  await expect(page).toHaveURL(new RegExp(scene.owner.homeId));
  await tap('Settings');
  await tap('Switch to mobile view');
  await expect(page.locator('#mobile-more-button')).toBeVisible();
});

test('a template is looked at on a phone before it is used', async ({ page, scene }) => {
  const { seed, owner, boardId } = scene;
  const newId = seed.add('BOARD', boardId, { meta: { creator: owner.userId, createdTime: Date.now() } });
  await page.setViewportSize({ width: 390, height: 660 });
  await storeToken(page, owner.token);
  await page.goto(`/${newId}`);

  const cut = page.getByRole('button', { name: 'Weekly plan' });
  await expect(cut, 'the list shows that it goes on').toBeInViewport({ ratio: 0.4 });
  await page.getByRole('button', { name: 'Brainstorm' }).tap();
  const shown = await getBox(page.getByText('Start with "How might we".'));
  const picker = await getBox(page.getByRole('complementary', { name: 'Templates' }));
  expect(shown.y + shown.height).toBeLessThan(picker.y);

  await page.setViewportSize({ width: 960, height: 600 });
  const listed = page.getByRole('button', { name: 'Creative brief' });
  await expect(listed, 'the list has more room beside the template').toBeInViewport({ ratio: 1 });
});
