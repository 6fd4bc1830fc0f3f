import { type Browser, expect, type Page } from '@playwright/test';
import { getEditorType } from '#common/documentEditor/getEditorType.ts';
import { getTextBases } from '#common/documentEditor/merge/textBases.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { EditorType } from '#common/elements/elementTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { rawFromText } from '#common/utils/editor/rawUtils.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { drag } from './dragging.ts';
import { clickAway, getEditor } from './noteJourney.ts';
import { typeKeys } from './pageSteps.ts';
import { getNote, type Scene, test, visitBoard } from './scene.ts';

const getBlockEditor = (page: Page) => page.locator('.Editor [contenteditable="true"]');
const getNodeEditor = (page: Page) => page.locator('.ProseMirror[contenteditable="true"]');

async function join(browser: Browser, scene: Scene, givenName: string, tiptapConversion: boolean) {
  const { userId, token } = await scene.signUp({ givenName });
  scene.stores.users.update(userId, { flags: { tiptapConversion } });
  scene.seed.grant(scene.boardId, userId, PERMISSION_VALUES.FULL_ACCESS);
  const page = await (await browser.newContext({ viewport: { width: 1440, height: 900 } })).newPage();
  return visitBoard(page, scene, token);
}

async function editNote(page: Page, text: string) {
  await getNote(page, text).click({ position: { x: 5, y: 5 } });
  await page.keyboard.press('Enter');
  await expect(getEditor(page)).toBeFocused();
}

const expectStoredText = ({ stores }: Scene, id: string, text: string) =>
  expect.poll(() => getEditorJsonText(stores.elements.get(id)?.content?.textContent)).toBe(text);

test('a note passes between the two editors and loses nothing', async ({ browser, scene }) => {
  const location = onCanvas(scene.boardId, 50, 4);
  const id = scene.seed.add('CARD', scene.boardId, { location, content: { textContent: 'Trees' } });
  const expectFormat = (format: EditorType) =>
    expect.poll(() => getEditorType(scene.stores.elements.get(id)?.content?.textContent)).toBe(format);
  const mira = await join(browser, scene, 'Mira', true);
  const ravi = await join(browser, scene, 'Ravi', false);

  await editNote(ravi, 'Trees');
  await expect(getBlockEditor(ravi)).toBeFocused();
  await typeKeys(ravi, ' 🌳 *oak*\n[ ] dig\n\nash{Shift+Home}');
  await ravi.getByRole('button', { name: 'Italic', exact: true }).click();
  await clickAway(ravi);
  await expectFormat(EditorType.RawContent);

  const note = getNote(mira, 'Trees');
  await expect(note.locator('strong, em')).toHaveText(['oak', 'ash']);
  await note.getByRole('checkbox').click();
  await expect(getNote(ravi, 'Trees').getByRole('checkbox')).toBeChecked();

  await editNote(mira, 'Trees');
  await expect(getNodeEditor(mira)).toBeFocused();
  await typeKeys(mira, 'es');
  await clickAway(mira);
  await expectFormat(EditorType.JsonContent);

  await expect(getNote(ravi, 'Trees').locator('p')).toHaveText(['Trees 🌳 oak', 'dig', 'ashes']);
  await editNote(ravi, 'Trees');
  await expect(getNodeEditor(ravi)).toBeFocused();
});

test('to-dos, their title and a comment are written in the block editor', async ({ browser, scene }) => {
  const { seed, boardId } = scene;
  const list = seed.add('TASK_LIST', boardId, { location: onCanvas(boardId, 4, 20), content: { showTitle: true } });
  seed.add('TASK', list, { location: inList(list, 0) });
  const ravi = await join(browser, scene, 'Ravi', false);

  await ravi.locator('.TaskList .TitleEditor').click();
  await ravi.locator('.TaskList .TitleEditor').click();
  await expect(getBlockEditor(ravi)).toBeFocused();
  await typeKeys(ravi, 'Spring\nDig\nSow{ArrowUp}{End} deep');
  await clickAway(ravi);

  await drag(ravi, ravi.locator('#element-tool-comment-thread'), { x: 800, y: 400 });
  await expect(getBlockEditor(ravi)).toBeFocused();
  await typeKeys(ravi, 'Oak?\nash{Home}Or ');
  await ravi.getByRole('button', { name: 'Send' }).click();
  await expect(getBlockEditor(ravi)).toHaveText('');

  const mira = await join(browser, scene, 'Mira', true);
  await expect(mira.locator('.TaskList .ProseMirror')).toHaveText(['Spring', 'Dig deep', 'Sow']);
  await expect(mira.locator('.Comment .CommentEditor')).toHaveText(['Oak?', 'Or ash']);
});

test('the toolbar, the link popup, mentions and the keys of a to-do work in the block editor', async ({
  browser,
  scene,
}) => {
  const { seed, boardId } = scene;
  seed.add('CARD', boardId, { location: onCanvas(boardId, 50, 4), content: { textContent: 'Trees' } });
  const list = seed.add('TASK_LIST', boardId, { location: onCanvas(boardId, 4, 20) });
  seed.add('TASK', list, { location: inList(list, 0), content: { textContent: 'Dig' } });
  const ravi = await join(browser, scene, 'Ravi', false);
  const useTool = (name: string) => ravi.getByRole('button', { name, exact: true }).click();

  await editNote(ravi, 'Trees');
  await expect(getBlockEditor(ravi)).toBeFocused();
  await typeKeys(ravi, '\n');
  for (const name of ['Bold', 'Text style', 'Red text', 'Text style']) await useTool(name);
  await typeKeys(ravi, 'oak{Shift+Home}{Control+k}');
  await expect(ravi.getByLabel('Link address')).toBeFocused();
  await typeKeys(ravi, 'example.com\n');
  await expect(getBlockEditor(ravi)).toBeFocused();
  await typeKeys(ravi, '{End}\n@ra');
  await expect(ravi.getByRole('option')).toHaveCount(1);
  await typeKeys(ravi, '\n?');
  await clickAway(ravi);

  const note = getNote(ravi, 'Trees');
  await expect(note.locator('p')).toHaveText(['Trees', 'oak', '@Ravi?']);
  await expect(note.locator('a[href="https://example.com/"] strong [data-color=red]')).toHaveText('oak');
  await expect(note.locator('.MentionEntity')).toHaveText('@Ravi');

  const tasks = ravi.locator('.Task .ProseMirror');
  await tasks.click();
  await tasks.click();
  await expect(getBlockEditor(ravi)).toBeFocused();
  await typeKeys(ravi, 'Sow{ArrowLeft}{ArrowLeft}{ArrowLeft}\n');
  await expect(tasks).toHaveText(['Dig', 'Sow']);
  await typeKeys(ravi, '{Backspace}, \n{ArrowLeft}{Delete}');
  await expect(tasks).toHaveText(['Dig, Sow']);
  await typeKeys(ravi, '{Control+z}');
  await expect(tasks).toHaveText(['Dig, ', 'Sow']);
});

test('the text tools that do not fit beside a document stand in its More tool', async ({ browser, scene }) => {
  const content = { title: 'Plan', textContent: 'Trees' };
  scene.seed.add('DOCUMENT', scene.boardId, { location: onCanvas(scene.boardId, 50, 4), content });
  const ravi = await join(browser, scene, 'Ravi', false);
  await ravi.setViewportSize({ width: 1440, height: 560 });
  await ravi.locator('.Document .icon-container').dblclick();
  await expect(getBlockEditor(ravi)).toBeFocused();

  await ravi.locator('.DocumentModalSidebar').getByRole('button', { name: 'More' }).click();
  await ravi.getByRole('button', { name: 'Center' }).click();
  await expect(getBlockEditor(ravi).locator('.center-text')).toHaveText('Trees');
  await typeKeys(ravi, '!');
  await expect(getBlockEditor(ravi)).toHaveText('Trees!');
});

test('the synced copy follows each key, and undo and redo pass between saved and unsaved words', async ({
  browser,
  scene,
}) => {
  const location = onCanvas(scene.boardId, 50, 4);
  const id = scene.seed.add('CARD', scene.boardId, { location, content: { textContent: 'Trees' } });
  const copy = { location: onCanvas(scene.boardId, 50, 20), content: { linkTo: id } };
  scene.seed.add('CLONE', scene.boardId, copy);
  const ravi = await join(browser, scene, 'Ravi', false);
  for (let click = 0; click < 2; click++) await getNote(ravi, 'Trees').first().click();
  const text = getBlockEditor(ravi);
  await expect(text).toBeFocused();

  await typeKeys(ravi, ', ferns');
  await expect(getNote(ravi, 'Trees, ferns')).toHaveCount(2, { timeout: 2000 });
  await expectStoredText(scene, id, 'Trees, ferns');
  await typeKeys(ravi, ', moss');
  for (const left of ['Trees, ferns', 'Trees']) {
    await typeKeys(ravi, '{Control+z}');
    await expect(text).toHaveText(left);
  }
  for (const back of ['Trees, ferns', 'Trees, ferns, moss']) {
    await typeKeys(ravi, '{Control+Shift+z}');
    await expect(text).toHaveText(back);
  }
});

test('somebody else’s words come into a text while it is edited, and an undo leaves them there', async ({
  browser,
  scene,
}) => {
  const [before, after] = ['Plant oaks\nWater them', 'Please plant oaks\nWater them'].map((text) => rawFromText(text));
  const location = onCanvas(scene.boardId, 50, 4);
  const id = scene.seed.add('CARD', scene.boardId, { location, content: { textContent: before } });
  const mira = await join(browser, scene, 'Mira', false);
  await editNote(mira, 'Plant oaks');
  const text = getBlockEditor(mira);
  await expect(text).toBeFocused();
  await typeKeys(mira, ' daily');

  const changes = { textContent: after };
  const owner = await connectSocket(scene.origin, scene.owner);
  await owner.send({
    type: 'ELEMENT_UPDATE',
    updates: [{ id, changes, textBases: getTextBases(changes, () => before) }],
  });
  owner.socket.close();
  await expect(text).toHaveText('Please plant oaksWater them daily');
  await typeKeys(mira, '!');
  await expect(text).toHaveText('Please plant oaksWater them daily!');

  await typeKeys(mira, '{Control+z}{Control+z}');
  await expect(text).toHaveText('Please plant oaksWater them');
  await typeKeys(mira, '{Control+Shift+z}{Control+Shift+z}');
  await clickAway(mira);
  await expectStoredText(scene, id, 'Please plant oaks\nWater them daily!');
});
