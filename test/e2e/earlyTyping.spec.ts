import { range } from 'es-toolkit';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { expect } from './fixtures.ts';
import { getEditor } from './noteJourney.ts';
import { getButton, holdCode, typeKeys } from './pageSteps.ts';
import { addNote, getNote, test, visitBoard } from './scene.ts';

test('a dialog gets what is typed before it has come, and the note behind it nothing', async ({ page, scene }) => {
  await visitBoard(page, scene);
  await getNote(page, 'One tree').click();
  const letArrive = await holdCode(page, /assets\/.*\.js/);

  await getButton(page, 'Share').click();
  await typeKeys(page, 'nna@example.cim{ArrowLeft}{Backspace}o{Home}a\n');
  letArrive();
  await expect(page.getByRole('heading', { name: 'Please verify your email' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByLabel('Name or email address')).toHaveValue('anna@example.com');
  await expect(getNote(page, 'One tree')).toHaveText('One tree');
});

test('what is typed for a window that is closed before it has come goes into no other', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  seed.add('DOCUMENT', boardId, { location: onCanvas(boardId, 60, 4), content: { title: 'Diary' } });
  await visitBoard(page, scene);
  await holdCode(page, /assets\/(Document|Shortcuts)Modal-/);
  const shortcutsAsked = page.waitForRequest(/assets\/ShortcutsModal-/);
  await page.locator('.Document .icon-container').click();
  await page.keyboard.type('O');
  await expect(page.locator('.Modal')).toBeFocused();
  await page.keyboard.type('ak');
  await page.keyboard.press('Escape');
  await expect(page.locator('.Modal')).toHaveCount(0);

  const address = page.getByLabel('Name or email address');
  await getButton(page, 'Share').click();
  await page.keyboard.type('anna');
  await expect(address).toHaveValue('anna');
  await page.keyboard.press('Escape');
  await expect(address).toHaveCount(0);

  await page.mouse.click(700, 700);
  await page.keyboard.press('Shift+?');
  await shortcutsAsked;
  await page.keyboard.press('ArrowDown');
  await getButton(page, 'Share').click();
  await page.keyboard.type('bert', { delay: 50 });
  await expect(address, 'while the other one fades').toHaveValue('bert');
});

test('keys that lead far wait for the editor of a note too', async ({ page, scene }) => {
  addNote(scene, 'oaks and elms', 50, 4);
  const letArrive = await holdCode(page, /assets\/editorCore-/);
  await visitBoard(page, scene);
  const note = getNote(page, 'oaks and elms');
  await note.click();
  await note.click({ position: { x: 40, y: 20 } });

  await typeKeys(page, '{ControlOrMeta+End}, tall{ControlOrMeta+Home}Old {ControlOrMeta+b}');
  letArrive();
  await expect(note).toHaveText('Old oaks and elms, tall');
});

test('a click into a note that still waits for its editor moves the caret', async ({ page, scene }) => {
  addNote(scene, 'oaks and elms', 50, 4);
  const letArrive = await holdCode(page, /assets\/editorCore-/);
  await visitBoard(page, scene);
  const note = getNote(page, 'oaks and elms');
  await note.click();
  await note.click({ position: { x: 150, y: 20 } });

  await note.click({ position: { x: 17, y: 20 } });
  await typeKeys(page, 'Old ');
  letArrive();
  await expect(note).toHaveText('Old oaks and elms');
});

test('typing opens a long text where it is written', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const content = range(200).map((line) => ({ type: 'paragraph', content: [{ type: 'text', text: `${line}` }] }));
  const textContent = { type: 'doc', content };
  seed.add('DOCUMENT', boardId, { location: onCanvas(boardId, 60, 4), content: { title: 'Diary', textContent } });
  seed.add('CARD', boardId, { location: onCanvas(boardId, 4, 12), content: { textContent } });
  await visitBoard(page, scene);

  await page.locator('.Document .icon-container').click();
  await page.keyboard.press('z');
  await expect(page.locator('.DocumentModal p', { hasText: '199z' })).toBeInViewport();
  await page.keyboard.press('Escape');

  await getNote(page, '199').click({ position: { x: 8, y: 8 } });
  await page.keyboard.press('z');
  await expect(getNote(page, '199').locator('p', { hasText: '199z' })).toBeInViewport();
});

test('the first colour in a note is a swatch by the key that follows its Return', async ({ page, scene }) => {
  await page.route(/assets\/colorNameUtil-/, async (route) => {
    await delay(200);
    await route.continue();
  });
  await visitBoard(page, scene);
  await getNote(page, 'One tree').click();
  await page.keyboard.press('Enter');
  await expect(getEditor(page)).toBeFocused();

  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type('#ff0000\nness', { delay: 50 });
  await expect(page.locator('.ColorSwatch')).toHaveText('#FF0000ness');
});
