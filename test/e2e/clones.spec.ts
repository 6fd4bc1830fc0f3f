import { type Browser, expect, type Locator, mergeTests, type Page } from '@playwright/test';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { enterOnDesktop, waitForBoard } from './accounts.ts';
import { getTileIcon } from './boardJourney.ts';
import { test as desktopTest } from './desktopFixtures.ts';
import { drag } from './dragging.ts';
import { clickAway, getEditor, getNotes } from './noteJourney.ts';
import { getBox, hasWholeFocusRing } from './pageSteps.ts';
import { addNote, getNote, getSelectedNotes, type Scene, test as sceneTest, storeToken } from './scene.ts';

const test = mergeTests(desktopTest, sceneTest);

const undo = (page: Page) => page.keyboard.press('ControlOrMeta+z');
const redo = (page: Page) => page.keyboard.press('ControlOrMeta+Shift+z');
const getTips = (page: Page) => page.getByRole('button', { name: 'other copies' });
const getPopup = (page: Page) => page.locator('.CardCloneInstancesPopup');
const getWidth = async (note: Locator) => (await note.boundingBox())?.width;

async function startEditing(page: Page, note: Locator) {
  await note.click();
  await note.click();
  await expect(getEditor(page)).toBeFocused();
}

async function append(page: Page, note: Locator, text: string) {
  await startEditing(page, note);
  await page.keyboard.type(text);
  await clickAway(page);
}

async function widen(page: Page, note: Locator) {
  await note.click();
  const grip = note.locator('.ElementResizeHandle');
  const { x, y } = await getBox(grip);
  await drag(page, grip, { x: x + 100, y });
}

const addClone = ({ seed }: Scene, boardId: string, linkTo: string) =>
  seed.add('CLONE', boardId, {
    location: { parentId: boardId, section: 'CANVAS', position: { x: 4, y: 30, score: 1 } },
    content: { linkTo },
  });

/** A board with a browser of its own on it. `heard` gathers all that its sockets receive. */
async function open(browser: Browser, { origin }: Scene, token: string, boardId: string) {
  const page = await (await browser.newContext()).newPage();
  const heard: string[] = [];
  page.on('websocket', (socket) => socket.on('framereceived', ({ payload }) => heard.push(String(payload))));
  await storeToken(page, token);
  await page.goto(`${origin}/${boardId}`);
  await waitForBoard(page);
  return { page, heard };
}

/** Starts on the scene's board. */
async function makeAndUseSyncedCopy(page: Page) {
  const originalId = await getNote(page, 'One tree').getAttribute('id');
  const original = page.locator(`#${originalId}`);
  const copy = getNotes(page).and(page.locator(`:not(#${originalId})`));

  await drag(page, original, { x: 700, y: 400 }, { modifiers: ['Alt'] });
  await expect(page.getByText('Keep this copy in sync?')).toBeVisible();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(getTips(page)).toHaveCount(2);
  await undo(page);
  await expect(getTips(page)).toHaveCount(0);
  await redo(page);
  await getTips(page).first().click();
  await expect(getPopup(page)).toHaveText('There are 2 synced copies on the current board');
  await clickAway(page);

  // The words go straight from one instance into the other, with nothing saved yet.
  await startEditing(page, copy);
  await expect(page.getByRole('button', { name: 'Bold' })).toBeVisible();
  await page.keyboard.type(', a pear');
  await expect(original).toHaveText('One tree, a pear', { timeout: 2000 });
  await append(page, original, '!');
  await expect(getNotes(page)).toHaveText(['One tree, a pear!', 'One tree, a pear!']);
  await undo(page);
  await undo(page);
  await expect(getNotes(page)).toHaveText(['One tree', 'One tree']);
  await redo(page);
  await expect(getNotes(page)).toHaveText(['One tree, a pear', 'One tree, a pear']);

  const width = await getWidth(copy);
  await widen(page, original);
  await expect.poll(() => getWidth(original)).not.toBe(width);
  expect(await getWidth(copy)).toBe(width);
  await undo(page);
  await clickAway(page);
  await widen(page, copy);
  await expect.poll(() => getWidth(copy)).not.toBe(width);
  expect(await getWidth(original)).toBe(width);
  return { original, copy };
}

test('a duplicate is kept in sync, has its own size, and outlives its original', async ({ page, scene }) => {
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);
  const { original, copy } = await makeAndUseSyncedCopy(page);

  await original.click();
  await page.keyboard.press('Delete');
  await append(page, copy, ' tree');
  await getTips(page).click();
  await expect(getPopup(page)).toHaveText('All other synced cards have now been removed');

  const { page: later } = await open(page.context().browser() as Browser, scene, scene.owner.token, scene.boardId);
  await expect(getNotes(later)).toHaveText(['One tree, a pear tree']);
  expect(await getWidth(getNotes(later))).toBe(await getWidth(copy));
});

test('synced copies work in the desktop window', async ({ scene, startDesktop }) => {
  const { page, goTo } = await startDesktop(scene.origin);
  await enterOnDesktop({ page, goTo }, scene.owner);
  await goTo(`/${scene.boardId}`);
  await makeAndUseSyncedCopy(page);
});

test('an edit shows on every board that holds a copy, and reaches nobody else', async ({ browser, scene }) => {
  const [mira, eve] = [await scene.signUp(), await scene.signUp()];
  const sharedId = scene.seed.add('BOARD', scene.boardId, {
    location: { parentId: scene.boardId, section: 'CANVAS', position: { x: 70, y: 30, score: 1 } },
    content: { title: 'Shopping' },
  });
  scene.seed.grant(sharedId, mira.userId, PERMISSION_VALUES.FULL_ACCESS);
  addNote(scene, 'Quince', 4, 30);
  const ann = await open(browser, scene, scene.owner.token, scene.boardId);
  const member = await open(browser, scene, mira.token, sharedId);
  const stranger = await open(browser, scene, eve.token, eve.homeId);

  await getNote(ann.page, 'Quince').click();
  await ann.page.keyboard.press('ControlOrMeta+d');
  await ann.page.getByRole('button', { name: 'Yes' }).click();
  await drag(ann.page, getSelectedNotes(ann.page), getTileIcon(ann.page, 'Shopping'));
  await expect(getNote(member.page, 'Quince')).toBeVisible();
  // On a slow machine the drag rests on the tile long enough to open it.
  if (!ann.page.url().includes(scene.boardId)) await ann.page.goBack();

  await append(member.page, getNote(member.page, 'Quince'), ' jam');
  await expect(getNote(ann.page, 'Quince')).toHaveText('Quince jam');
  await undo(member.page);
  await expect(getNote(ann.page, 'Quince')).toHaveText('Quince');
  await append(ann.page, getNote(ann.page, 'One tree'), ' in secret');
  await append(ann.page, getNote(ann.page, 'Quince'), ' jelly');
  await expect(getNotes(member.page)).toHaveText(['Quince jelly']);

  await getTips(member.page).click();
  await expect(getPopup(member.page)).toHaveText('All other synced copies are on private boards');
  expect(member.heard.join()).toContain('jelly');
  expect(member.heard.join()).not.toContain('secret');
  expect(stranger.heard.join()).not.toContain('Quince');

  // Mira may not make further clones of a note on a board that is closed to her.
  await getNote(member.page, 'Quince').click();
  await member.page.keyboard.press('ControlOrMeta+d');
  await expect(getNotes(member.page)).toHaveCount(2);
  await expect(getTips(member.page)).toHaveCount(1);
});

test('the tip leads to the other boards, and a clone of nothing can be deleted', async ({ page, scene }) => {
  const otherId = scene.seed.add('BOARD', scene.owner.homeId, { content: { title: 'Shopping' } });
  addClone(scene, otherId, addNote(scene, 'Quince', 50, 4));
  addClone(scene, scene.boardId, '1aaaaaaaaaaaaa');
  await storeToken(page, scene.owner.token);
  await page.goto(`/${otherId}`);

  expect(await hasWholeFocusRing(getTips(page))).toBe(true);
  await getTips(page).click();
  await expect(getPopup(page)).toHaveText('Courtyard garden');
  await getPopup(page).getByRole('button').click();

  await page.getByText('Error loading clone').click();
  await page.keyboard.press('Delete');
  await expect(page.getByText('Error loading clone')).toHaveCount(0);
  await expect(getNote(page, 'One tree')).toBeVisible();
});
