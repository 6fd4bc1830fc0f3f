// The steps of a first session. Each needs no more than a page, so a tab and the desktop window can take the same ones.
import { expect, type Page } from '@playwright/test';
import type { RegisterRequest } from '#common/api/authApi.ts';
import { skipOnboarding, submitLogin, submitRegistration, waitForBoard } from './accounts.ts';
import { drag, reachTool, type ScreenPoint } from './dragging.ts';
import { waitForRest } from './pageSteps.ts';

const EMPTY_PLACE = { x: 1000, y: 700 };

export const getNotes = (page: Page) => page.locator('#canvas-viewport .Card');
export const getNote = (page: Page, text: string) => getNotes(page).filter({ hasText: text });
export const getEditor = (page: Page) => page.locator('#canvas-viewport [contenteditable="true"]');

/** The texts may come in any order: that of the nodes on a canvas means nothing. */
export const expectNotes = (page: Page, texts: string[]) =>
  expect.poll(async () => (await getNotes(page).allTextContents()).sort()).toEqual(texts.toSorted());

export const clickAway = (page: Page) => page.mouse.click(EMPTY_PLACE.x, EMPTY_PLACE.y);
const undo = (page: Page) => page.keyboard.press('ControlOrMeta+z');
const redo = (page: Page) => page.keyboard.press('ControlOrMeta+Shift+z');

/** Every note's text and place in the window, once nothing moves any more. */
export async function readBoard(page: Page) {
  await waitForRest(page);
  const notes = await getNotes(page).evaluateAll((nodes) =>
    nodes.map((node) => {
      const { x, y } = node.getBoundingClientRect();
      return { text: node.textContent, x: Math.round(x), y: Math.round(y) };
    }),
  );
  return notes.sort((a, b) => a.text.localeCompare(b.text));
}

type BoardView = Awaited<ReturnType<typeof readBoard>>;

export const expectBoard = (page: Page, notes: BoardView) => expect.poll(() => readBoard(page)).toEqual(notes);

/** Starts on the sign-up form. */
export async function registerAndArrive(page: Page, registration: RegisterRequest) {
  await submitRegistration(page, registration);
  await waitForBoard(page);
  await skipOnboarding(page);
  await expect(page.locator('#element-tool-card')).toBeVisible();
}

export async function signOutAndIn(page: Page, { email, password }: RegisterRequest) {
  const logOut = page.getByRole('button', { name: 'Log out' });
  // The arrival of another device on the board closes every popup.
  await expect(async () => {
    if (!(await logOut.isVisible())) await page.getByRole('button', { name: 'Settings' }).click();
    await logOut.click({ timeout: 5000 });
  }).toPass();
  await expect(page.getByRole('heading', { name: 'Log in to Quorvine' })).toBeVisible();

  await submitLogin(page, { email, password: `not ${password}` });
  await expect(page.getByRole('alert')).toContainText(/password/i);

  await submitLogin(page, { email, password });
  await waitForBoard(page);
}

export async function dropNewNote(page: Page, point: ScreenPoint) {
  await drag(page, await reachTool(page, 'card'), point);
  await expect(getEditor(page)).toBeFocused();
  const isUnderPointer = ({ x, y }: ScreenPoint) =>
    !!document.elementFromPoint(x, y)?.closest('.Card')?.querySelector('[contenteditable="true"]');
  expect(await page.evaluate(isUnderPointer, point), 'the new note is under the pointer').toBe(true);
}

export async function writeNote(page: Page, text: string, point: ScreenPoint) {
  await dropNewNote(page, point);
  await page.keyboard.type(text);
  await clickAway(page);
  await expect(getEditor(page)).toHaveCount(0);
  await expect(getNote(page, text)).toHaveCount(1);
}

export async function expectFormattedNote(page: Page) {
  const note = getNote(page, 'Plant a pear');
  await expect(note.locator('strong')).toHaveText('tree');
  await expect(note.locator('li')).toHaveText(['dig', 'water']);
}

export async function writeFormattedNote(page: Page, point: ScreenPoint) {
  const { keyboard } = page;
  await dropNewNote(page, point);
  await keyboard.type('Plant a pear ');
  await keyboard.press('ControlOrMeta+b');
  await keyboard.type('tree');
  await keyboard.press('ControlOrMeta+b');
  await keyboard.type('\n- dig\nwater');
  await clickAway(page);
  await expect(getEditor(page)).toHaveCount(0);
  await expectFormattedNote(page);
}

async function select(page: Page, texts: string[]) {
  await clickAway(page);
  for (const [index, text] of texts.entries()) {
    await getNote(page, text).click({ modifiers: index > 0 ? ['ControlOrMeta'] : [] });
  }
}

/** The gesture that led from `before` to `after` is exactly one step. */
async function undoAndRedo(page: Page, before: BoardView, after: BoardView) {
  await undo(page);
  await expectBoard(page, before);
  await redo(page);
  await expectBoard(page, after);
}

/** Moves the notes with these texts by dragging the first of them; the others on the board stay. */
export async function moveTogether(page: Page, texts: [string, ...string[]]) {
  const before = await readBoard(page);
  const gridSize = await page.evaluate(() => Number.parseFloat(getComputedStyle(document.documentElement).fontSize));
  const moveBy = ({ x, y }: ScreenPoint) => ({ x: x + 10 * gridSize, y: y + 6 * gridSize });
  const after = before.map((note) => (texts.includes(note.text) ? { ...note, ...moveBy(note) } : note));

  await select(page, texts);
  const box = await getNote(page, texts[0]).boundingBox();
  if (!box) throw new Error(`No note reads "${texts[0]}".`);
  const grip = { x: box.x + 30, y: box.y + 20 };
  await drag(page, grip, moveBy(grip));

  await expectBoard(page, after);
  await undoAndRedo(page, before, after);
}

export async function deleteTogether(page: Page, texts: string[]) {
  const before = await readBoard(page);
  const after = before.filter(({ text }) => !texts.includes(text));

  await select(page, texts);
  await page.keyboard.press('Delete');

  await expectBoard(page, after);
  await undoAndRedo(page, before, after);
}

export async function reloadAndFindAllInPlace(page: Page) {
  const before = await readBoard(page);
  await page.reload();
  await expectBoard(page, before);
}
