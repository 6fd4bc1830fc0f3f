import { expect } from './fixtures.ts';
import { holdCode, typeKeys } from './pageSteps.ts';
import { addNote, getNote, test, visitBoard } from './scene.ts';

test('a dialog gets what is typed before it has come, and the note behind it nothing', async ({ page, scene }) => {
  await visitBoard(page, scene);
  await getNote(page, 'One tree').click();
  const letArrive = await holdCode(page, /assets\/.*\.js/);

  await page.getByRole('button', { name: 'Share', exact: true }).click();
  await typeKeys(page, 'nna@example.cim{ArrowLeft}{Backspace}o{Home}a\n');
  letArrive();
  await expect(page.getByRole('heading', { name: 'Please verify your email' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByLabel('Name or email address')).toHaveValue('anna@example.com');
  await expect(getNote(page, 'One tree')).toHaveText('One tree');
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
