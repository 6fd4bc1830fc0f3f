import { devices, expect } from '@playwright/test';
import { convertSimpleStringToTiptapContent as say } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getBox } from './pageSteps.ts';
import { addNote, getNote, getSelectedNotes, test, visitBoard } from './scene.ts';

const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
test.use({ ...phone, viewport: { width: 390, height: 800 } });

test('taps pick several notes, which a finger that rests carries into another board', async ({ page, scene }) => {
  addNote(scene, 'Two lamps', 4, 14);
  const innerId = scene.seed.add('BOARD', scene.boardId, {
    location: { parentId: scene.boardId, section: 'CANVAS', position: { x: 10, y: 30, score: 2 } },
    content: { title: 'Shed' },
  });
  await visitBoard(page, scene);
  const expectSelected = (count: number) => expect(getSelectedNotes(page)).toHaveCount(count);
  const tree = getNote(page, 'One tree');

  await tree.tap();
  await page.getByRole('button', { name: 'Select more' }).tap();
  await getNote(page, 'Two lamps').tap();
  await expectSelected(2);
  await page.touchscreen.tap(195, 600);
  await expectSelected(2);
  await tree.tap();
  await expectSelected(1);
  await tree.tap();
  await expectSelected(2);

  const from = await tree.boundingBox();
  const tile = await page.locator('.CanvasElement .Board').boundingBox();
  if (!from || !tile) throw new Error('The board is not drawn.');
  const browser = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  const touch = (type: 'touchStart' | 'touchMove', seconds: number, x: number, y: number) =>
    browser.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y }], timestamp: start + seconds });
  await touch('touchStart', 0, from.x + 60, from.y + 20);
  await touch('touchMove', 0.5, from.x + 60, from.y + 50);
  await touch('touchMove', 0.6, tile.x + 40, tile.y + 40);
  await touch('touchMove', 0.7, tile.x + 41, tile.y + 40);
  await expect(page).toHaveURL(new RegExp(innerId));
  await expect(page.locator('#canvas-viewport')).toBeVisible();

  const getHeight = () => page.locator('#canvas-viewport').evaluate(({ scrollHeight }) => scrollHeight);
  const [height, toolbar] = [await getHeight(), await getBox(page.locator('#toolbar'))];
  await touch('touchMove', 0.8, 195, toolbar.y - 4);
  await expect.poll(getHeight, 'the canvas grows above the toolbar').toBeGreaterThan(height);
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });

  await expect(getNote(page, 'Two lamps')).toBeVisible();
  await expect(tree).toBeVisible();
  await page.getByRole('button', { name: 'Done' }).tap();
  await expectSelected(0);
});

test('a tap on the name of a board picks the board, and only the next one opens the name', async ({ page, scene }) => {
  scene.seed.add('BOARD', scene.boardId, { location: onCanvas(scene.boardId, 4, 14), content: { title: 'Shed' } });
  await visitBoard(page, scene);
  const name = page.getByText('Shed');
  await name.tap();
  await expect(page.getByRole('button', { name: 'Open', exact: true })).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Title' })).toHaveCount(0);
  await name.tap();
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
});

test('the tab of the inbox gives way to a note that is selected, in a column too', async ({ page, scene }) => {
  const column = scene.seed.add('COLUMN', scene.boardId, { location: onCanvas(scene.boardId, 4, 14) });
  scene.seed.add('CARD', column, { location: { parentId: column, section: 'INBOX', position: { score: 0 } } });
  await visitBoard(page, scene);
  const tab = page.getByRole('button', { name: 'Unsorted' });

  await expect(tab).toBeVisible();
  await page.locator('.Column .Card').tap();
  await expect(tab).toBeHidden();
});

test('a tap at the end of a to-do writes in it, hits no hidden button, and shows the handle to drag it by', async ({
  page,
  scene,
}) => {
  const list = scene.seed.add('TASK_LIST', scene.boardId, { location: onCanvas(scene.boardId, 4, 14) });
  for (const [score, text] of ['Dig', 'Water'].entries())
    scene.seed.add('TASK', list, { location: inList(list, score), content: { textContent: say(text) } });
  await visitBoard(page, scene);
  const tasks = page.locator('.TaskList .Task');

  const { x, y, width, height } = await getBox(tasks.first());
  await page.touchscreen.tap(x + width / 2, y + height / 2);
  await expect(page.locator('.TaskList.selected')).toBeVisible();
  await page.touchscreen.tap(x + width - 20, y + height / 2);
  await expect(tasks.first().locator('[contenteditable=true]')).toBeFocused();
  await expect(tasks).toHaveText(['Dig', 'Water']);

  const handle = await getBox(tasks.first().locator('.TaskDragHandle'));
  const browser = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  for (const [index, distance] of [0, 20, height + 8, height + 9].entries()) {
    // The finger covers the box to tick as well.
    const middle = { x: handle.x + handle.width / 2, y: handle.y + handle.height / 2 };
    const finger = { x: middle.x, y: middle.y + distance, radiusX: 16, radiusY: 16 };
    const type = index ? 'touchMove' : 'touchStart';
    const timestamp = start + (index && 0.5 + index / 10);
    await browser.send('Input.dispatchTouchEvent', { type, touchPoints: [finger], timestamp });
  }
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await expect(tasks).toHaveText(['Water', 'Dig']);
});

test('a column that fills the screen takes what was copied, below the note that was picked in it', async ({
  page,
  context,
  scene,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const column = scene.seed.add('COLUMN', scene.boardId, { location: onCanvas(scene.boardId, 0, 14) });
  for (const [score, text] of ['Ticket', 'Passport'].entries())
    scene.seed.add('CARD', column, { location: inList(column, score), content: { textContent: say(text) } });
  await visitBoard(page, scene);
  const choose = async (text: string, entry: string) => {
    await getNote(page, text).tap();
    await page.locator('#toolbar').getByRole('button', { name: 'More', exact: true }).tap();
    await page.getByRole('button', { name: entry, exact: true }).tap();
  };

  await choose('One tree', 'Copy');
  await choose('Ticket', 'Paste');
  await expect(page.locator('.Column .Card')).toHaveText(['Ticket', 'One tree', 'Passport']);
});
