import { expect, type Locator, type Page } from '@playwright/test';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { drag, waitForPaint } from './dragging.ts';
import { addNote, getNote, getSelectedNotes, test, visitBoard } from './scene.ts';

const EMPTY_PLACE = { x: 800, y: 500 };

async function choose(page: Page, target: Locator | typeof EMPTY_PLACE, name: string) {
  if ('x' in target) await page.mouse.click(target.x, target.y, { button: 'right' });
  else await target.click({ button: 'right' });
  await page.getByRole('menuitem', { name, exact: true }).click();
}

const getLeft = async (locator: Locator) => (await locator.boundingBox())?.x;

test.afterEach(({ context }) => context.close());

test('elements are cut, copied into another tab with their contents, and aligned', async ({ page, context, scene }) => {
  const { seed, boardId, owner } = scene;
  const columnId = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 60, 4), content: { title: 'Beds' } });
  seed.add('CARD', columnId, { location: inList(columnId, 0), content: { textContent: 'Ferns' } });
  addNote(scene, 'Bench', 12, 30);
  // A browser without a window turns down the question whether the page may see what was copied.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await visitBoard(page, scene);

  await choose(page, getNote(page, 'One tree'), 'Cut');
  await expect(getNote(page, 'One tree')).toHaveCount(0);
  await choose(page, EMPTY_PLACE, 'Paste');
  await expect(getSelectedNotes(page)).toHaveText(['One tree']);
  expect(await getLeft(getNote(page, 'One tree'))).toBeCloseTo(EMPTY_PLACE.x, -1.2);

  await getNote(page, 'Bench').click({ modifiers: ['Shift'] });
  await page.keyboard.press('Alt+a');
  await expect.poll(() => getLeft(getNote(page, 'One tree'))).toBe(await getLeft(getNote(page, 'Bench')));

  await choose(page, page.locator('.CanvasElement .column-title'), 'Copy');
  const otherTab = await context.newPage();
  await otherTab.goto(`/${owner.homeId}`);
  await expect(otherTab.locator('.CanvasElement .Board')).toBeVisible();
  await choose(otherTab, EMPTY_PLACE, 'Paste');
  await expect(otherTab.locator('.CanvasElement .Column .Card')).toHaveText(['Ferns']);
  await otherTab.keyboard.press('Control+v');
  await expect(otherTab.locator('.CanvasElement .Column .Card')).toHaveText(['Ferns', 'Ferns']);
});

test('a menu stays in a window that narrows, and closes when the board moves away from under it', async ({
  page,
  scene,
}) => {
  await visitBoard(page, scene);
  const menu = page.getByRole('menuitem', { name: 'New note', exact: true });
  await page.mouse.click(1300, EMPTY_PLACE.y, { button: 'right' });
  await expect(menu).toBeVisible();
  await page.setViewportSize({ width: 900, height: 1440 });
  await waitForPaint(page);
  expect(await getLeft(menu)).toBeLessThan(700);
  await page.keyboard.press('Escape');

  await page.mouse.click(EMPTY_PLACE.x, EMPTY_PLACE.y, { button: 'right' });
  await menu.hover();
  await page.mouse.wheel(0, 100);
  await expect(menu).toBeVisible();

  await page.mouse.move(300, 300);
  await page.mouse.wheel(0, 100);
  await expect(menu).toHaveCount(0);
});

test('the trash gives back what is dragged out of it, and forgets the rest when emptied', async ({ page, scene }) => {
  addNote(scene, 'Bench', 12, 30);
  await visitBoard(page, scene);
  const trash = page.getByRole('region', { name: 'Trash' });
  const openTrash = () => page.getByRole('button', { name: 'Trash', exact: true }).click();

  await page.keyboard.press('Control+a');
  await choose(page, getNote(page, 'Bench'), 'Move to trash');
  await openTrash();
  await expect(trash.locator('.Card')).toHaveCount(2);
  await drag(page, trash.locator('.TrashElement', { hasText: 'One tree' }), EMPTY_PLACE);
  await expect(getNote(page, 'One tree')).toBeVisible();
  await expect(trash.locator('.Card')).toHaveText(['Bench']);

  await trash.locator('.TrashElement').click();
  await page.keyboard.press('Control+a');
  await expect(trash.locator('.TrashElement')).toHaveAttribute('data-selected');
  await expect(getSelectedNotes(page)).toHaveCount(0);

  // Emptying travels apart from the moves, so the service must have them first.
  await expect
    .poll(() => scene.stores.elements.getRowsOnBoard(scene.boardId).map(({ json }) => /One tree/.test(json)))
    .toEqual([true]);
  await trash.getByRole('searchbox').fill('bench');
  await trash.getByRole('button', { name: 'Empty trash' }).click();
  await trash.getByRole('button', { name: 'Continue' }).click();
  await expect(trash).toContainText('Your trash is empty');

  await page.reload();
  await openTrash();
  await expect(trash).toContainText('Your trash is empty');
  await expect(getNote(page, 'One tree')).toBeVisible();
});
