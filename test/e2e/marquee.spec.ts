import { expect, type Locator, type Page } from '@playwright/test';
import { inList } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { addNote, getNote, getSelectedNotes, storeToken, test, visitBoard } from './scene.ts';

async function getBox(locator: Locator) {
  await expect(locator).toBeVisible();
  const box = await locator.boundingBox();
  if (!box) throw new Error('The node is not drawn.');
  return box;
}

/** Presses just above and left of `from`, and holds the button down a little way into `to`. */
async function stretch(page: Page, from: Locator, to: Locator) {
  const [start, end] = [await getBox(from), await getBox(to)];
  await page.mouse.move(start.x - 6, start.y - 6);
  await page.mouse.down();
  await page.mouse.move(end.x + 6, end.y + 6, { steps: 4 });
}

const getSelectedTexts = async (page: Page) => (await getSelectedNotes(page).allInnerTexts()).toSorted();
const expectSelected = (page: Page, texts: string[]) => expect.poll(() => getSelectedTexts(page)).toEqual(texts);

test('selects what it touches, lets go as it shrinks, adds with Shift and turns over with Control', async ({
  page,
  scene,
}) => {
  for (const [index, text] of ['a1', 'a2', 'a3'].entries()) addNote(scene, text, 50, 10 + index * 12);
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);
  const [first, second, third] = [getNote(page, 'a1'), getNote(page, 'a2'), getNote(page, 'a3')];

  await stretch(page, first, third);
  await expectSelected(page, ['a1', 'a2', 'a3']);
  const { x, y } = await getBox(third);
  await page.mouse.move(x + 6, y - 3);
  await page.mouse.up();
  await expectSelected(page, ['a1', 'a2']);
  await expect(page.locator('.SelectionMarquee')).toBeHidden();

  await page.keyboard.down('ControlOrMeta');
  await stretch(page, second, third);
  await page.mouse.up();
  await page.keyboard.up('ControlOrMeta');
  await expectSelected(page, ['a1', 'a3']);

  await page.keyboard.down('Shift');
  await stretch(page, second, third);
  await page.mouse.up();
  await expectSelected(page, ['a1', 'a2', 'a3']);
});

test('scrolls at the edge, and keeps the notes that have left the page', async ({ page, scene }) => {
  for (let row = 0; row < 12; row++) addNote(scene, `row ${row};`, 50, 10 + row * 25);
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);
  const viewport = await getBox(page.locator('#canvas-viewport'));

  await stretch(page, getNote(page, 'row 0;'), getNote(page, 'row 1;'));
  await page.mouse.move(viewport.x + viewport.width / 2, viewport.y + viewport.height - 2);
  await expect(getNote(page, 'row 11;')).toHaveClass(/\bselected\b/);
  await expect(getNote(page, 'row 0;')).toHaveCount(0);
  await page.mouse.up();
  await page.keyboard.press('Delete');

  await page.locator('#canvas-viewport').evaluate((node) => node.scrollTo(0, 0));
  await expect(page.locator('.CanvasElement .Card')).toHaveText(['One tree']);
});

test('selects what lies under it on a zoomed board', async ({ page, scene }) => {
  for (const [index, text] of ['a1', 'a2', 'a3', 'a4'].entries()) addNote(scene, text, 60, 20 + index * 9);
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);
  await expect(getNote(page, 'a1')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+-');
  await page.keyboard.press('ControlOrMeta+-');
  await expect(page.locator('.CanvasViewport.hide-grid')).toBeVisible();
  await getNote(page, 'a2').hover();

  await stretch(page, getNote(page, 'a2'), getNote(page, 'a3'));
  await page.mouse.up();
  await expectSelected(page, ['a2', 'a3']);
});

test('is not offered on a board that may only be read, but among the quick notes beside it', async ({
  page,
  scene,
}) => {
  const { boardId, seed } = scene;
  const { token, user, userId } = await scene.signUp();
  seed.grant(boardId, userId, PERMISSION_VALUES.READ_ONLY);
  const quickNotesId = user.quickNotesRootId ?? '';
  seed.add('CARD', quickNotesId, { location: inList(quickNotesId) });
  await visitBoard(page, scene, token);
  await stretch(page, getNote(page, 'One tree'), getNote(page, 'One tree'));
  await expect(page.locator('.selection-marquee-active')).toHaveCount(0);
  await page.mouse.up();

  await page.getByRole('button', { name: 'Quick notes' }).click();
  const quickNote = page.locator('.RootList .Card');
  await stretch(page, quickNote, quickNote);
  await expect(quickNote).toHaveClass(/\bselected\b/);
});
