import type { Locator, Page } from '@playwright/test';
import { enter, enterNewAccount } from './accounts.ts';
import { drag, drop, moveDrag, reachMoreTool, reachTool, startDrag } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { clickAway, expectNotes } from './noteJourney.ts';
import { getBox, holdCode, typeKeys } from './pageSteps.ts';

const getButton = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const getEditor = (page: Page) => page.locator('.ProseMirror[contenteditable="true"]');

async function writeNote(page: Page, y: number, text: string) {
  await drag(page, await reachTool(page, 'card'), { x: 400, y });
  await expect(getEditor(page)).toBeFocused();
  await page.keyboard.type(text);
}

test('a document is written, styled and linked in its modal, and a second window follows', async ({
  page,
  browser,
  service,
}) => {
  const account = await enterNewAccount(page, service.origin);
  await drag(page, await reachMoreTool(page, 'document'), { x: 700, y: 300 });
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.type('Plan\n');

  await page.keyboard.type('Oak and ash');
  await expect(getEditor(page)).toHaveText('Oak and ash');
  await getButton(page, 'Text style').click();
  await getButton(page, 'Large heading').click();
  await getButton(page, 'Text style').click();
  await page.keyboard.type('\nnursery');
  await page.keyboard.press('Shift+Home');
  await expect(getButton(page, 'Link')).toBeEnabled();
  await page.keyboard.press('ControlOrMeta+k');
  await page.getByLabel('Link address').fill('javascript:alert(1)');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toContainText("can't be linked");
  await page.getByLabel('Link address').fill('trees.example');
  await page.keyboard.press('Enter');
  await expect(getEditor(page)).toBeFocused();
  await page.locator('.DocumentModal').getByRole('button', { name: 'Export' }).click();
  await page.keyboard.press('Escape');
  await page.keyboard.type('!');

  const other = await browser.newPage();
  await enter(other, service.origin, account);
  await other.locator('.Document .EditableTitle').dblclick();
  await expect(getEditor(other).locator('h1')).toHaveText('Oak and ash');
  await other.keyboard.press('Escape');
  await expect(getEditor(other)).toBeHidden();
  await other.keyboard.press('Space');
  await expect(getEditor(other).locator('h1'), 'the keys are back on the board').toHaveText('Oak and ash');
  await page.bringToFront();
  await page.keyboard.press('Escape');
  await expect(getEditor(other).locator('p')).toHaveText('nursery!');
  await expect(getEditor(other).locator('a')).toHaveText('nursery');
  await expect(getEditor(other).locator('a')).toHaveAttribute('href', 'https://trees.example/');
  await expect(page.locator('.Document')).toHaveText('Plan4 words');

  await other.setViewportSize({ width: 640, height: 720 });
  const { width, height } = await getBox(getButton(other, 'Close'));
  expect(width, 'a narrow window leaves the close button whole').toBe(height);
  await other.close();
});

test('a document is printed with dark ink, whatever the theme', async ({ page, service }) => {
  await enterNewAccount(page, service.origin);
  await page.keyboard.press('ControlOrMeta+Shift+d');
  await drag(page, await reachMoreTool(page, 'document'), { x: 700, y: 300 });
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.type('Plan\nOak');
  await expect(getEditor(page)).toHaveCSS('color', 'rgb(242, 242, 242)');
  await page.emulateMedia({ media: 'print' });
  await expect(getEditor(page)).toHaveCSS('color', 'rgb(27, 37, 54)');
});

test('from its title, a text is entered by a click, and by Return where it was left', async ({ page, service }) => {
  await enterNewAccount(page, service.origin);
  await drag(page, await reachMoreTool(page, 'document'), { x: 700, y: 300 });
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.type('Plan\nOak\nAsh\nElm');
  const lines = getEditor(page).locator('p');
  const title = page.locator('.DocumentModal .EditableTitle');
  await expect(lines).toHaveText(['Oak', 'Ash', 'Elm']);

  await title.click();
  await page.keyboard.type('Trees');
  await page.locator('.DocumentModal p', { hasText: 'Ash' }).click();
  await expect(getEditor(page)).toBeFocused();
  await page.keyboard.type(' tree');
  await expect(lines).toHaveText(['Oak', 'Ash tree', 'Elm']);

  await title.click();
  await page.keyboard.press('Enter');
  await expect(getEditor(page)).toBeFocused();
  await page.keyboard.type('s');
  await expect(lines, 'Return leads back to where it was left').toHaveText(['Oak', 'Ash trees', 'Elm']);

  await page.keyboard.press('ControlOrMeta+Home');
  await page.keyboard.type('An ');
  await expect(lines).toHaveText(['An Oak', 'Ash trees', 'Elm']);

  await page.keyboard.type('line\n'.repeat(80));
  const countPages = (pdf: Buffer) => pdf.toString('latin1').match(/\/Type \/Page\b/g)?.length;
  expect(countPages(await page.pdf({ format: 'A4' })), 'it is printed whole').toBeGreaterThan(2);

  await lines.first().scrollIntoViewIfNeeded();
  await title.click();
  await page.keyboard.press('Enter');
  await expect(lines.filter({ hasText: 'Oak' }), 'the caret is in sight').toBeInViewport();

  await lines.first().scrollIntoViewIfNeeded();
  const room = await getBox(page.locator('#document-modal-content'));
  const bottom = room.y + room.height - 2;
  await page.mouse.move(room.x + 20, bottom);
  await page.mouse.down();
  await page.mouse.move(room.x + 21, bottom);
  await page.mouse.up();
  expect(await page.evaluate(() => String(getSelection())), 'a press beside the lowest line marks nothing').toBe('');

  await page.keyboard.press('Escape');
  const sheet = await getBox(page.locator('.Document .PaperIcon'));
  await startDrag(page, page.locator('.Document .PaperIcon'));
  const shadow = await getBox(page.locator('.ElementDragPreview .drag-preview-shadow'));
  expect(shadow.height, 'the paper alone throws a shadow').toBeLessThan(sheet.height * 1.2);
  await page.keyboard.press('Escape');
  await page.mouse.up();

  await page.locator('.Document .icon-container').dblclick();
  await expect(page.locator('#document-modal-content')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(getEditor(page)).toBeFocused();
  await page.keyboard.type('Old ');
  await expect(lines.first()).toHaveText('Old An line');

  await page.keyboard.press('Escape');
  await page.locator('.Document .icon-container').dblclick();
  await expect(page.locator('#document-modal-content')).toBeFocused();
  const { x, y, width } = await getBox(page.locator('#document-modal-content p').first());
  await page.mouse.move(x + 1, y + 10);
  await page.mouse.down();
  await page.mouse.move(x + width / 2, y + 10, { steps: 3 });
  await page.mouse.up();
  await expect(getEditor(page)).toBeFocused();
  await page.keyboard.type('New');
  await expect(lines.first(), 'words that are marked while reading stay marked').toHaveText('New');

  await page.keyboard.press('Escape');
  await page.locator('.Document .icon-container').dblclick();
  await expect(page.locator('#document-modal-content')).toBeFocused();
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type('All');
  await expect(lines, '"Select All" marks the text that is read').toHaveText(['All']);
});

test('a note gives up a clipped line, and turns into a to-do list or a swatch', async ({ page, service }) => {
  await enterNewAccount(page, service.origin);
  await writeNote(page, 200, 'Oak\nAsh');
  await page.keyboard.press('Escape');
  const corner = page.locator('.Card .ElementResizeHandle');
  const { x, y } = await getBox(corner);
  await drag(page, corner, { x, y: y - 40 });
  await page.keyboard.press('Enter');
  await page.keyboard.press('Shift+Home');
  const note = await getBox(page.locator('#canvas-viewport .Card'));
  await startDrag(page, page.locator('.CardClipperButton'));
  const preview = await getBox(page.locator('.ElementDragPreview'));
  expect(preview.x - note.x, 'it lies over the text that it takes').toBeLessThan(note.width / 4);
  const clipped = page.locator('.clipped-text');
  await expect(clipped, 'a shortened note cuts its text off again').not.toBeInViewport({ ratio: 0.5 });
  await moveDrag(page, { x: 900, y: 200 });
  await drop(page);
  await expectNotes(page, ['Oak', 'Ash']);
  await page.keyboard.press('ControlOrMeta+z');
  await expectNotes(page, ['OakAsh']);

  await writeNote(page, 400, '[] ');
  await expect(page.locator('.Task').locator(getEditor(page))).toBeFocused();
  await page.keyboard.type('Dig');
  await writeNote(page, 600, '#ff0000');
  await page.keyboard.press('Escape');
  await expect(page.locator('#canvas-viewport .ColorSwatch')).toContainText('Red');
  await expect(page.locator('.Task')).toHaveText('Dig');
});

test('keys that are typed while the views of a to-do list are on their way reach it', async ({ page, service }) => {
  await enterNewAccount(page, service.origin);
  await writeNote(page, 200, '');
  const letArrive = await holdCode(page, /assets\/.*\.js/);

  await typeKeys(page, '[] Dig\nSox{Backspace}w{Tab}{Home}{ArrowLeft}!{ArrowRight}{End}');
  letArrive();
  await expect(page.locator('.Task').nth(1).locator(getEditor(page))).toBeFocused();
  await page.keyboard.type(' oaks\nWater');
  await expect(page.locator('.Task')).toHaveText(['Dig!', 'Sow oaks', 'Water']);
  await expect(page.locator('.Task').nth(1)).toHaveAttribute('style', '--task-depth: 1;');
});

test('a new link and a new document keep what is typed before their code has arrived', async ({ page, service }) => {
  await enterNewAccount(page, service.origin);
  const letArrive = await holdCode(page, /assets\/(Link|Document)Container/);

  async function typeAhead(tool: Locator, x: number, text: string) {
    await drag(page, tool, { x, y: 250 });
    await expect(page.locator('.TypingCatcher')).toBeFocused();
    await page.keyboard.type(text);
  }

  await typeAhead(await reachMoreTool(page, 'document'), 300, 'Planting plan');
  await clickAway(page);
  await typeAhead(await reachTool(page, 'link'), 600, `${service.origin}/left`);
  await clickAway(page);
  await typeAhead(await reachTool(page, 'link'), 950, `${service.origin}/entered\n`);
  letArrive();

  await expect(page.locator('.CanvasElement', { hasText: 'Planting plan' })).toBeVisible();
  for (const path of ['/left', '/entered']) {
    await expect(page.locator(`.Link a[href$="${path}"]`).first()).toBeVisible();
  }
});

test('a document that is opened by typing keeps what is typed until its code has arrived', async ({
  page,
  service,
}) => {
  await enterNewAccount(page, service.origin);
  const letArrive = await holdCode(page, /assets\/DocumentModal-/);
  await drag(page, await reachMoreTool(page, 'document'), { x: 700, y: 300 });
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.type('Plan\nO');
  await expect(page.locator('.Modal')).toBeAttached();
  // Later than a view that is at hand would take the keys.
  await page.waitForTimeout(300);
  await page.keyboard.type('ak\nAsh');
  letArrive();
  await expect(getEditor(page).locator('p')).toHaveText(['Oak', 'Ash']);
});
