import { type Browser, expect, type Locator, mergeTests, type Page } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { connectSocket } from '#server/testing/testSocket.ts';
import { enterOnDesktop } from './accounts.ts';
import { test as desktopTest } from './desktopFixtures.ts';
import { drag } from './dragging.ts';
import { followRoute, getBox, getButton, waitForRest } from './pageSteps.ts';
import { addNote, getNote, type Scene, test as sceneTest, visitBoard } from './scene.ts';

const test = mergeTests(desktopTest, sceneTest);

async function openBoard(browser: Browser, scene: Scene, token: string, viewport = { width: 1440, height: 900 }) {
  return visitBoard(await (await browser.newContext({ viewport })).newPage(), scene, token);
}

/** A user with a browser of their own, on the scene's board. */
async function join(browser: Browser, scene: Scene, givenName: string, viewport?: { width: number; height: number }) {
  const account = await scene.signUp({ givenName, familyName: 'Oduya' });
  scene.seed.grant(scene.boardId, account.userId, PERMISSION_VALUES.FULL_ACCESS);
  return { ...account, page: await openBoard(browser, scene, account.token, viewport) };
}

const getPresent = (page: Page, name: string) => page.locator(`.HeaderShareAvatars .active[aria-label^="${name}"]`);
const getCursor = (page: Page, name: string) => page.locator('.LiveCursorNameTag', { hasText: name });
const getTag = (page: Page) => page.locator('.ElementUserTag');
const getTakingNotice = (page: Page) => page.getByText('Mira has taken over what you were working on');

async function getMiddle(locator: Locator) {
  const box = await locator.boundingBox();
  if (!box) throw new Error(`Not on screen: ${locator}`);
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/** Points at the top left corner of a note, which the onlooker must see at the same corner of the same note. */
async function expectPointing(pointer: Page, onlooker: Page, text: string) {
  await expect(async () => {
    const [here, there] = await Promise.all([pointer, onlooker].map((page) => getNote(page, text).boundingBox()));
    await pointer.mouse.move(here?.x ?? 0, here?.y ?? 0, { steps: 2 });
    const tip = await onlooker
      .locator('.LiveCursor')
      .evaluate((node) => node.getBoundingClientRect(), null, { timeout: 500 });
    expect(Math.hypot(tip.x - (there?.x ?? 0), tip.y - (there?.y ?? 0))).toBeLessThan(3);
  }).toPass({ timeout: 10_000, intervals: [300] });
}

test('presence, selection and cursor of another person appear, and vanish with them', async ({ browser, scene }) => {
  const ravi = await join(browser, scene, 'Ravi');
  await getNote(ravi.page, 'One tree').click();
  // Mira comes later, and has heard none of this.
  const { page } = await join(browser, scene, 'Mira');

  await expect(getPresent(page, 'Ravi')).toBeVisible();
  await expect(getPresent(ravi.page, 'Mira')).toBeVisible();
  await expect(getNote(page, 'One tree')).toHaveClass(/remote-selected/);
  await expect(getTag(page)).toContainText('Ravi');
  await expectPointing(ravi.page, page, 'One tree');
  await expect(getCursor(page, 'Ravi')).toBeVisible();

  await ravi.page.mouse.move(700, 10);
  await expect(getCursor(page, 'Ravi')).toBeHidden();
  await ravi.page.mouse.move(700, 500);
  await expect(getCursor(page, 'Ravi')).toBeVisible();

  await ravi.page.close();
  await expect(getCursor(page, 'Ravi')).toHaveCount(0, { timeout: 3000 });
  await expect(getPresent(page, 'Ravi')).toHaveCount(0);
  await expect(getTag(page)).toHaveCount(0);
});

test('a note in somebody else’s hands is taken over by its tag, and keeps what was typed', async ({
  browser,
  scene,
}) => {
  addNote(scene, 'Far below', 4, 200);
  addNote(scene, 'Weeds', 4, 20);
  const ravi = await join(browser, scene, 'Ravi');
  const mira = await join(browser, scene, 'Mira');
  const ines = await join(browser, scene, 'Ines');
  await getNote(ravi.page, 'One tree').click();
  await getNote(ravi.page, 'One tree').click();
  await expect(ravi.page.locator('[contenteditable=true]')).toBeFocused();
  await ravi.page.keyboard.type(', not three');
  await expect(getTag(mira.page)).toContainText('Ravi');

  await getNote(mira.page, 'Weeds').click();
  await getNote(mira.page, 'One tree').click({ modifiers: ['Shift'] });
  await mira.page.keyboard.press('Delete');
  await expect(getNote(mira.page, 'Weeds')).toHaveCount(0);
  await expect(getNote(mira.page, 'One tree')).toBeVisible();

  await getNote(mira.page, 'One tree').dblclick();
  await expect(getTag(mira.page)).toHaveText('Ravi · Take over');
  await mira.page.keyboard.type('dig here \n');
  await mira.page.getByRole('button', { name: 'Take over from Ravi' }).click();

  await expect(getNote(mira.page, 'One tree, not three')).toHaveClass(/ selected/);
  await expect(getTag(mira.page)).toHaveCount(0);
  await expect(getNote(ravi.page, 'One tree')).not.toHaveClass(/ selected| editing/);
  await expect(getTag(ravi.page)).toContainText('Mira');
  // Ravi was in the middle of a sentence. Its letters are shortcuts of the board, and Tab belongs to a list or a table.
  await ravi.page.keyboard.type(' deep\t\n');
  await expect(getNote(ines.page, 'One tree, not three')).toBeVisible();
  await expect(getTag(ines.page)).toContainText('Mira');
  await expect(getTakingNotice(ravi.page)).toBeVisible();
  await expect(ravi.page.getByRole('img', { name: 'Drawing canvas' })).toHaveCount(0);
  expect(await ravi.page.locator('#canvas-viewport').evaluate(({ scrollTop }) => scrollTop)).toBe(0);
  // After a pause, the keys are meant for the page.
  await ravi.page.waitForTimeout(2000);
  await ravi.page.keyboard.press('Tab');
  await expect(getTakingNotice(ravi.page)).toHaveCount(0);
  await expect(ravi.page.getByRole('button', { name: 'Take over from Mira' })).toBeFocused();
});

test('a press far down in a table that somebody else holds leaves the board there, and offers to take it over', async ({
  browser,
  scene,
}) => {
  const data = Array.from({ length: 100 }, (_, row) => [{ value: `Bed ${row}` }]);
  const content = { tableContent: { data, colWidthsGU: [24] }, width: 24 };
  scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 40, 4), content });
  const [{ page: ravi }, { page: mira }] = [await join(browser, scene, 'Ravi'), await join(browser, scene, 'Mira')];
  await ravi.getByText('Bed 0').click();
  await expect(getTag(mira)).toContainText('Ravi');

  await mira.getByText('Bed 60').click();
  await expect(getButton(mira, 'Take over from Ravi')).toBeInViewport();
  await expect(mira.getByText('Bed 60')).toBeInViewport();
  // Once it is left, the tag stands above the table again, and the keyboard leads there.
  await mira.keyboard.press('Escape');
  await mira.keyboard.press('Tab');
  await expect(getButton(mira, 'Take over from Ravi')).toBeFocused();
  await expect(mira.getByText('Bed 0')).toBeInViewport();

  await mira.getByText('Bed 60').click();
  // A click would scroll to the tag while that is still on its way.
  await waitForRest(mira);
  await getButton(mira, 'Take over from Ravi').click();
  await expect(getTag(ravi)).toContainText('Mira');
  await expect(mira.getByText('Bed 60')).toBeInViewport();
});

test('whoever loses a document in the middle of a sentence is told, and the rest does nothing, even when it is free again', async ({
  browser,
  scene,
}) => {
  const location = { parentId: scene.boardId, section: 'CANVAS' as const, position: { x: 60, y: 10, score: 2 } };
  scene.seed.add('DOCUMENT', scene.boardId, { location, content: { title: 'Plan' } });
  const [{ page: ravi }, { page: mira }] = [await join(browser, scene, 'Ravi'), await join(browser, scene, 'Mira')];
  await ravi.locator('.Document .icon-container').dblclick();
  await expect(ravi.locator('#document-modal-content [contenteditable=true]')).toBeFocused();
  await expect(getTag(mira)).toContainText('Ravi');

  await ravi.keyboard.type('Ash');
  await mira.getByRole('button', { name: 'Take over from Ravi' }).click();
  await expect(getTakingNotice(ravi)).toBeVisible();
  await expect(ravi.getByText('Someone else is working on this document.')).toBeVisible();
  await ravi.keyboard.type(', elm and ');
  await getNote(mira, 'One tree').click();
  await expect(ravi.getByText('Someone else is working on this document.')).toHaveCount(0);
  await ravi.keyboard.type(' so on\n ');
  await expect(getTakingNotice(ravi)).toBeVisible();
  await ravi.keyboard.press('Escape');
  await expect(getTakingNotice(ravi)).toHaveCount(0);
  await ravi.keyboard.type(', oak');
  await expect(ravi.locator('#document-modal-content')).toHaveText('Ash, oak');
});

test('whoever waits for a document can write as soon as its writer has closed it', async ({ browser, scene }) => {
  const location = { parentId: scene.boardId, section: 'CANVAS' as const, position: { x: 60, y: 10, score: 2 } };
  const id = scene.seed.add('DOCUMENT', scene.boardId, { location, content: { title: 'Plan' } });
  const [{ page: ravi }, { page: mira }] = [await join(browser, scene, 'Ravi'), await join(browser, scene, 'Mira')];
  const getText = (page: Page) => page.locator('#document-modal-content');
  await ravi.locator('.Document .icon-container').dblclick();
  await expect(getText(ravi).locator('[contenteditable=true]')).toBeFocused();
  await expect(getTag(mira)).toContainText('Ravi');
  await followRoute(mira, `/element/${id}`);
  await expect(mira.getByText('Someone else is working on this document.')).toBeVisible();
  await mira.keyboard.press('Space');

  await ravi.keyboard.press('Escape');
  await expect(getText(ravi)).toHaveCount(0);
  await expect(getText(mira).locator('[contenteditable=true]')).toBeFocused();
  await mira.keyboard.type('Oaks');
  await expect(getText(mira)).toHaveText('Oaks');

  await ravi.getByRole('button', { name: 'Take over from Mira' }).click();
  await expect(ravi.locator('.Document')).toContainText('1 word');
  await ravi.keyboard.press('Delete');
  await expect(mira.getByText('This document is in the trash.')).toBeVisible();
  await expect(getText(mira)).toHaveText('Oaks');
  await getButton(mira, 'Restore').click();
  await expect(mira.getByText('This document is in the trash.')).toHaveCount(0);
  await expect(ravi.locator('.Document')).toBeVisible();
});

test('whoever reads on in a document keeps their place and what they have marked while another writes above', async ({
  browser,
  scene,
}) => {
  const items = Array.from({ length: 100 }, (_, index) => ({
    type: 'listItem',
    content: convertSimpleStringToTiptapContent(`Line ${index}`).content,
  }));
  const content = [{ type: 'bulletList', content: items }];
  const location = { parentId: scene.boardId, section: 'CANVAS' as const, position: { x: 60, y: 10, score: 2 } };
  const id = scene.seed.add('DOCUMENT', scene.boardId, {
    location,
    content: { title: 'Plan', textContent: { type: 'doc', content } },
  });
  const [{ page: ravi }, { page: mira }] = [await join(browser, scene, 'Ravi'), await join(browser, scene, 'Mira')];
  await followRoute(mira, `/element/${id}`);
  await mira.locator('#document-modal-content').getByText('Line 1', { exact: true }).click();
  await expect(mira.locator('#document-modal-content [contenteditable=true]')).toBeFocused();
  await followRoute(ravi, `/element/${id}`);
  await expect(ravi.getByText('Someone else is working on this document.')).toBeVisible();

  const line = ravi.locator('#document-modal-content').getByText('Line 80', { exact: true });
  await line.scrollIntoViewIfNeeded();
  await line.dblclick({ position: { x: 10, y: 10 } });
  const { y } = await getBox(line);
  await mira.keyboard.type('\nThe gate\nThe path\nThe pond');
  await expect(ravi.locator('#document-modal-content')).toContainText('The pond');

  expect((await getBox(line)).y).toBeCloseTo(y, -1);
  expect(await ravi.evaluate(() => String(getSelection()))).toContain('Line');
});

test('the last words on a board that goes into the trash are stored, and those of whoever loses the right can be kept', async ({
  browser,
  scene,
}) => {
  const { page: ravi } = await join(browser, scene, 'Ravi');
  const line = await reloadWithLine(ravi, 'out');
  const owner = await openBoard(browser, scene, scene.owner.token);
  const getStored = () => JSON.stringify(scene.stores.elements.getRowsOnBoard(scene.boardId));
  async function write(words: string) {
    await getNote(ravi, 'One tree').click();
    await ravi.keyboard.press('Enter');
    await expect(ravi.locator('[contenteditable=true]')).toBeFocused();
    await ravi.keyboard.type(words);
  }

  await write(', felled');
  await owner.getByRole('button', { name: 'Board menu' }).click();
  await owner.getByRole('menuitem', { name: 'Move to trash' }).click();
  await expect(ravi.getByText('This board is in the trash')).toBeVisible();
  await expect.poll(getStored).toContain('One tree, felled');

  await owner.keyboard.press('ControlOrMeta+z');
  await expect(ravi.getByText('This board is in the trash')).toHaveCount(0);
  await getButton(owner, 'Share').click();
  await owner.getByRole('listitem').filter({ hasText: 'Ravi' }).getByRole('button').click();
  await owner.getByRole('button', { name: /^Remove Ravi/ }).click();
  // The last words come too late, however fast the machine.
  line.hold();
  await write(' by storm');
  await owner.getByRole('button', { name: 'Yes' }).click();
  await expect(getNote(ravi, 'One tree')).toHaveCount(0);
  line.letGo();
  await expect(ravi.getByRole('blockquote')).toHaveText('One tree, felled by storm');
  expect(getStored()).not.toContain('storm');
});

/** Leaves the caret in front of the given word. */
async function putCaretBefore(page: Page, word: string) {
  const editor = page.locator('.ProseMirror[contenteditable=true]');
  await expect(editor).toBeFocused();
  await editor.evaluate((root, text) => {
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    while (walker.nextNode()) {
      const offset = walker.currentNode.textContent?.indexOf(text) ?? -1;
      if (offset >= 0) return window.getSelection()?.collapse(walker.currentNode, offset);
    }
  }, word);
}

/** Reloads the page with a line that can be held. Until it is let go, nothing passes in the one direction. */
async function reloadWithLine(page: Page, direction: 'in' | 'out') {
  const held: (() => void)[] = [];
  let isHolding = false;
  await page.routeWebSocket(/socket\.io/, (socket) => {
    const server = socket.connectToServer();
    const [from, to] = direction === 'in' ? [server, socket] : [socket, server];
    from.onMessage((message) => (isHolding ? void held.push(() => to.send(message)) : to.send(message)));
  });
  await page.reload();
  return {
    hold() {
      isHolding = true;
    },
    letGo() {
      isHolding = false;
      for (const send of held.splice(0)) send();
    },
  };
}

test('two people write into one note and one document at once, and both windows end with the words of both', async ({
  browser,
  scene,
}) => {
  const textContent = convertSimpleStringToTiptapContent('Plant oaks here');
  const location = { parentId: scene.boardId, section: 'CANVAS' as const, position: { x: 60, y: 10, score: 2 } };
  scene.seed.add('DOCUMENT', scene.boardId, { location, content: { title: 'Plan', textContent } });
  const { page: ravi } = await join(browser, scene, 'Ravi');
  const { page: mira } = await join(browser, scene, 'Mira');
  const line = await reloadWithLine(mira, 'in');
  await expect(getPresent(mira, 'Ravi')).toBeVisible();

  async function writeTogether(open: (page: Page) => Promise<void>, word: string, before: string, after: string) {
    line.hold();
    await open(ravi);
    await putCaretBefore(ravi, word);
    await ravi.keyboard.type(before);
    // Mira's line is held, so she opens the text as it was. Her opening a document takes it from Ravi.
    await open(mira);
    await expect(mira.locator('.ProseMirror[contenteditable=true]')).toBeFocused();
    await mira.keyboard.press('ControlOrMeta+End');
    await mira.keyboard.type(after);
    // The first one of Ravi takes note that Mira has taken over.
    for (const page of [ravi, ravi, mira]) await page.keyboard.press('Escape');
    line.letGo();
  }

  async function openNote(page: Page) {
    await getNote(page, 'One tree').click();
    await page.keyboard.press('Enter');
  }
  await writeTogether(openNote, 'tree', 'tall ', ' by the pond');
  for (const page of [ravi, mira]) await expect(getNote(page, 'One tall tree by the pond')).toBeVisible();

  await writeTogether((page) => page.locator('.Document .icon-container').dblclick(), 'oaks', 'young ', ' in spring');
  for (const page of [ravi, mira]) {
    await expect(page.locator('.Document')).toHaveText('Plan6 words');
    await page.locator('.Document .icon-container').dblclick();
    await expect(page.locator('#document-modal-content')).toHaveText('Plant young oaks here in spring');
    await page.keyboard.press('Escape');
  }
});

test('an undo takes back what its author wrote, however much alike the words around it are, and a redo brings it back', async ({
  browser,
  scene,
}) => {
  const rows = [
    ['to arrive.', ' Call the printer.', ' Call the plumber.', 'to arrive. Call the plumber. Call the printer.'],
    ['Friday.', ' alpha', ' beta', 'Friday. alpha beta'],
    ['', 'Oak', ' and elm', 'Oak and elm'],
  ] as const;
  const [ravi, mira] = [await join(browser, scene, 'Ravi'), await join(browser, scene, 'Mira')];

  for (const [index, [text, own, others, joined]] of rows.entries()) {
    const id = addNote(scene, text, 4, 12 + 6 * index);
    for (const { page } of [ravi, mira]) await page.reload();
    const getIt = (page: Page) => page.locator(`[data-element-id="${id}"] .Card`);
    async function write(page: Page, words: string, length: number) {
      // Whoever wrote before has let go of the note.
      await expect(getTag(page)).toHaveCount(0);
      await getIt(page).click();
      await page.keyboard.press('Enter');
      await expect(page.locator('.ProseMirror[contenteditable=true]')).toBeFocused();
      await page.keyboard.press('ControlOrMeta+Home');
      for (let count = 0; count < length; count++) await page.keyboard.press('ArrowRight');
      await page.keyboard.type(words);
      await page.keyboard.press('Escape');
      await page.keyboard.press('Escape');
    }
    async function expectText(expected: string) {
      for (const { page } of [ravi, mira]) await expect(getIt(page)).toHaveText(expected);
      await expect.poll(() => getEditorJsonText(scene.stores.elements.get(id)?.content?.textContent)).toBe(expected);
    }

    await write(ravi.page, own, text.length);
    await expectText(text + own);
    await write(mira.page, others, joined.indexOf(others));
    await expectText(joined);
    await ravi.page.keyboard.press('ControlOrMeta+z');
    await expectText((text + others).trimStart());
    await ravi.page.keyboard.press('ControlOrMeta+Shift+z');
    await expectText(joined);

    // Ravi's undo comes while Mira is still writing there.
    await getIt(mira.page).click();
    await mira.page.keyboard.press('Enter');
    await mira.page.keyboard.press('ControlOrMeta+End');
    await mira.page.keyboard.type(own);
    await ravi.page.keyboard.press('ControlOrMeta+z');
    const left = (text + others).trimStart() + own;
    await expect(getIt(mira.page)).toHaveText(left);
    await mira.page.keyboard.type('!');
    await mira.page.keyboard.press('Escape');
    await expectText(`${left}!`);
  }
});

test('a cursor points at the same place at any zoom, grid size and origin', async ({ browser, scene }) => {
  addNote(scene, 'Bench', 50, 30);
  const { page: ravi } = await join(browser, scene, 'Ravi');
  const { page: mira } = await join(browser, scene, 'Mira', { width: 1100, height: 700 });

  await mira.keyboard.press('Control+-');
  await expect(mira.getByRole('button', { name: 'View', exact: true })).toHaveText(/%/);
  await expectPointing(ravi, mira, 'Bench');
  await expectPointing(mira, ravi, 'Bench');

  await drag(ravi, getNote(ravi, 'One tree'), { ...(await getMiddle(getNote(ravi, 'One tree'))), x: 100 });
  await expect.poll(() => scene.stores.elements.get(scene.boardId)?.content).toMatchObject({ canvasOrigin: {} });
  await expectPointing(ravi, mira, 'Bench');
  await expectPointing(mira, ravi, 'Bench');
});

test('a note and a column that are moved in from a board never loaded here appear whole', async ({
  browser,
  scene,
}) => {
  const noteId = addNote({ ...scene, boardId: scene.owner.homeId }, 'From home', 4, 4);
  const columnId = scene.seed.add('COLUMN', scene.owner.homeId);
  const content = { textContent: convertSimpleStringToTiptapContent('Ferns') };
  scene.seed.add('CARD', columnId, { location: inList(columnId, 0), content });
  const { page } = await join(browser, scene, 'Mira');
  const owner = await connectSocket(scene.origin, scene.owner);
  // The owner is no contact of Mira's. Once she sees him arrive, she is listening.
  await expect(async () => {
    await owner.send({ type: 'USER_NAVIGATE', newBoardId: scene.boardId });
    await expect(page.locator('.HeaderShareAvatars .active')).toBeVisible({ timeout: 500 });
  }).toPass();

  const location = { parentId: scene.boardId, section: 'CANVAS', position: { x: 50, y: 20, score: 2 } };
  await owner.send({ type: 'ELEMENT_MOVE_MULTI', moves: [{ id: noteId, location }] });
  await expect(getNote(page, 'From home')).toBeVisible();

  const columnLocation = { ...location, position: { x: 90, y: 4, score: 3 } };
  await owner.send({ type: 'ELEMENT_MOVE_MULTI', moves: [{ id: columnId, location: columnLocation }] });
  await expect(getNote(page, 'Ferns')).toBeVisible();

  await owner.send({ type: 'USER_NAVIGATE', newBoardId: scene.owner.homeId });
  await expect(page.locator('.HeaderShareAvatars .active')).toHaveCount(0);
  owner.socket.close();
});

test('the desktop window and a web page see each other', async ({ browser, scene, startDesktop }) => {
  const { page: ravi } = await join(browser, scene, 'Ravi');
  const { page, goTo } = await startDesktop(scene.origin);
  await enterOnDesktop({ page, goTo }, scene.owner);
  await goTo(`/${scene.boardId}`);

  await expect(getPresent(page, 'Ravi')).toBeVisible();
  await expectPointing(page, ravi, 'One tree');
  await expectPointing(ravi, page, 'One tree');

  await getNote(ravi, 'One tree').click();
  await page.getByRole('button', { name: 'Take over from Ravi' }).click();
  await expect(getNote(ravi, 'One tree')).toHaveClass(/remote-selected/);

  // Ravi is no contact of the owner's, and still sees the owner leave.
  await goTo(`/${scene.owner.homeId}`);
  await expect(ravi.locator('.LiveCursor, .ElementUserTag, .HeaderShareAvatars .active')).toHaveCount(0);
});
