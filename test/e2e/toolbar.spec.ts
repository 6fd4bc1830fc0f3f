import type { Page } from '@playwright/test';
import { enterNewAccount } from './accounts.ts';
import { drag, drop, moveDrag, startDrag } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { getBox, getButton, typeKeys } from './pageSteps.ts';

const DROP_POINT = { x: 500, y: 300 };

const getNotes = (page: Page) => page.locator('#canvas-viewport .Element');
const getNoteTool = (page: Page) => page.locator('#element-tool-card');

async function startNote(page: Page, tool = getNoteTool(page)) {
  await drag(page, tool, DROP_POINT);
  await expect(page.locator('[contenteditable="true"]')).toBeFocused();
}

test.beforeEach(({ page, service }) => enterNewAccount(page, service.origin));

test('a click on the note tool asks for a drag, and after one that leads nowhere Space moves the canvas', async ({
  page,
}) => {
  await getNoteTool(page).click();
  await expect(page.getByRole('tooltip')).toHaveText('Drag me');
  await drag(page, getNoteTool(page), page.locator('.AppHeader'));
  await page.keyboard.down('Space');
  await expect(page.locator('.element-grab-blocker')).toBeVisible();
  await expect(getNotes(page)).toHaveCount(0);
});

test('where a drag began, a tool looks untouched until the pointer moves, and takes a press at once', async ({
  page,
}) => {
  await startNote(page);
  const tool = getButton(page, 'Bold');
  await tool.hover();
  const getBackground = () => tool.evaluate((node) => getComputedStyle(node).backgroundColor);
  const untouched = 'rgba(0, 0, 0, 0)';
  await expect.poll(getBackground).not.toBe(untouched);

  // The runner puts the pointer where it has dropped. A browser by itself leaves it behind, as here.
  await page.evaluate(() => window.dispatchEvent(new DragEvent('dragend')));
  await expect.poll(getBackground).toBe(untouched);
  await page.mouse.down();
  await page.mouse.up();
  await expect(tool).toHaveAttribute('aria-pressed', 'true');
});

test('the keyboard puts new elements into the middle of the view, beside what is there', async ({ page }) => {
  await getButton(page, 'Note').focus();
  await page.keyboard.press('Enter');
  await page.keyboard.type('Plans');
  await typeKeys(page, '{Escape}{Escape}');
  await getButton(page, 'Column').focus();
  await page.keyboard.press('Space');
  await page.keyboard.type('Beds');
  await typeKeys(page, '{Enter}{Escape}');

  const getBoxOf = (hasText: string) => getBox(getNotes(page).filter({ hasText }));
  const [note, column] = [await getBoxOf('Plans'), await getBoxOf('Beds')];
  expect(note.x + note.width / 2).toBeCloseTo((1440 + 64) / 2, -2);
  expect(column.y).toBeGreaterThan(note.y + note.height);
});

test('a note that is begun at the edge of the view comes into it whole, with its handles', async ({ page }) => {
  const { x, width } = await getBox(page.locator('#canvas-viewport'));
  await page.mouse.dblclick(x + width - 20, 500);
  await page.keyboard.type('Edge');
  await page.keyboard.press('Escape');
  await expect(page.locator('.QuickLineHandle')).toBeInViewport({ ratio: 1 });
});

test('the text tools format a new note without taking the caret from it', async ({ page }) => {
  const note = getNotes(page);
  await startNote(page);
  await page.keyboard.type('Oak ');
  await getButton(page, 'Bold').click();
  await expect(getButton(page, 'Bold')).toHaveAttribute('aria-pressed', 'true');
  await page.keyboard.type('bench');
  await expect(note.locator('strong')).toHaveText('bench');

  await getButton(page, 'Center').click();
  await expect(note.locator('p')).toHaveCSS('text-align', 'center');
  await getButton(page, 'Center').click();
  await expect(note.locator('p')).not.toHaveCSS('text-align', 'center');

  await getButton(page, 'Bullets').click();
  await expect(note.locator('ul li')).toHaveText('Oak bench');
  await getButton(page, 'Numbers').click();
  await expect(note.locator('ol li')).toHaveText('Oak bench');
  await expect(getButton(page, 'Bullets')).toHaveAttribute('aria-pressed', 'false');

  await getButton(page, 'Back').click();
  await expect(page.locator('[contenteditable="true"]')).toHaveCount(0);
  await expect(getButton(page, 'Card color')).toBeVisible();
  await getButton(page, 'Back').click();
  await drag(page, page.locator('#element-tool-column'), { x: 900, y: 300 });
  await page.keyboard.type('Beds');
  await getButton(page, 'Back').click();
  await expect(getNoteTool(page)).toBeVisible();
});

test('in a short window the tools that do not fit work from the More tool', async ({ page }) => {
  await page.setViewportSize({ width: 1200, height: 450 });
  await startNote(page);
  await page.keyboard.type('Gone');
  await page.keyboard.press('ControlOrMeta+a');
  await expect(getButton(page, 'Strike')).toHaveCount(0);

  await getButton(page, 'More').click();
  await getButton(page, 'Strike').click();
  await expect(getNotes(page).locator('s')).toHaveText('Gone');

  await page.setViewportSize({ width: 1200, height: 330 });
  await getButton(page, 'Text style').click();
  await getButton(page, 'Pink highlight').click();
  await expect(getNotes(page).locator('mark')).toHaveText('Gone');
});

test('in a short window, one picture after another is dragged from the More tool', async ({ page }) => {
  await page.setViewportSize({ width: 1366, height: 640 });
  await getButton(page, 'More').click();
  await getButton(page, 'Image').click();
  const pictures = page.locator('.ImageSearchResultList .DraggableElementCreationTool');
  await drag(page, pictures.nth(0), { x: 1000, y: 150 });
  await drag(page, pictures.nth(1), { x: 1000, y: 450 });
  await expect(getNotes(page)).toHaveCount(2);
});

test('the tools keep their whole names in a browser that draws no small letters', async ({ page }) => {
  await page.addStyleTag({ content: '.Toolbar, .Tool { font-size: 20px !important }' });
  const toolbar = await getBox(page.locator('#toolbar'));
  const names = page.locator('#toolbar .tool-name');
  expect(await names.count()).toBeGreaterThan(5);
  for (const name of await names.all()) {
    const { x, width } = await getBox(name);
    expect(x).toBeGreaterThanOrEqual(toolbar.x);
    expect(x + width).toBeLessThanOrEqual(toolbar.x + toolbar.width);
  }
});

test('a heading is dragged out of the More tool, which then closes', async ({ page }) => {
  await getButton(page, 'More').click();
  await startNote(page, page.locator('#element-tool-header'));
  await page.keyboard.type('Plans');
  await expect(getNotes(page).locator('h1')).toHaveText('Plans');
  await expect(page.locator('.ToolbarPopup')).toHaveCount(0);
});

test('a note dropped on the trash leaves the board, and undo brings it back', async ({ page }) => {
  await startNote(page);
  await page.keyboard.type('Old idea');
  await page.mouse.click(900, 600);

  await startDrag(page, getNotes(page));
  await moveDrag(page, page.locator('.TrashTool'));
  // Of several moves within a frame only the first is taken as hovering. A real pointer goes on reporting.
  await moveDrag(page, page.locator('.TrashTool'));
  await expect(page.locator('.TrashTool .Tool')).toContainClass('open');
  await drop(page);
  await expect(getNotes(page)).toHaveCount(0);
  await page.keyboard.press('ControlOrMeta+z');
  await expect(getNotes(page)).toHaveText('Old idea');
});
