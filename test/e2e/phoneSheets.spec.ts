import { devices, expect, type Page } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getMailedLink, verifyByLink } from '#server/testing/apiClient.ts';
import { getBox } from './pageSteps.ts';
import { addNote, getNote, storeToken, test, visitBoard } from './scene.ts';

const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
const viewport = { width: 390, height: 800 };
test.use({ ...phone, viewport });

/** Pulls quickly, and then rests before it lets go. The times are given, so that a busy machine changes nothing. */
async function pull(page: Page, fromY: number, toY: number, fromX = 120, toX = fromX) {
  const browser = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', seconds: number, share?: number) =>
    browser.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: share === undefined ? [] : [{ x: fromX + (toX - fromX) * share, y: fromY + (toY - fromY) * share }],
      timestamp: start + seconds,
    });

  await touch('touchStart', 0, 0);
  for (const share of [0.1, 0.5, 1]) await touch('touchMove', share / 10, share);
  await touch('touchEnd', 0.4);
}

const expectSheetTop = (page: Page, top: number) =>
  expect.poll(async () => Math.round((await page.getByRole('dialog').boundingBox())?.y ?? NaN)).toBe(top);

test('a finger scrolls the inbox, raises its sheet and pulls it shut', async ({ page, scene }) => {
  const { seed, boardId, owner } = scene;
  for (let score = 0; score < 20; score++) {
    seed.add('CARD', boardId, {
      location: { parentId: boardId, section: 'INBOX', position: { score } },
      content: { textContent: convertSimpleStringToTiptapContent(`Idea ${score}`) },
    });
  }
  await storeToken(page, owner.token);
  await page.goto(`/${boardId}`);
  const list = page.locator('.InboxScrollableList');

  await page.getByRole('button', { name: 'Unsorted' }).tap();
  await expectSheetTop(page, 360);
  await pull(page, 385, 150);
  await expectSheetTop(page, 64);

  await pull(page, 600, 300);
  await expect.poll(() => list.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(0);
  await expectSheetTop(page, 64);

  await pull(page, 90, 760);
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a reader is shown why a tap does nothing, and the inbox only with something in it', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const tab = page.getByRole('button', { name: 'Unsorted' });
  const link = seed.publish(boardId);
  await page.goto(`/${boardId}?p=${link.id}`);
  await expect(getNote(page, 'One tree')).toBeVisible();
  await expect(async () => {
    await page.touchscreen.tap(200, 500);
    await expect(page.locator('.BoardPermissionToast')).toHaveCSS('animation-name', /pulse/, { timeout: 300 });
  }).toPass();
  await expect(tab).toBeHidden();

  seed.add('CARD', boardId, { location: { parentId: boardId, section: 'INBOX', position: { score: 0 } } });
  await page.reload();
  await expect(tab).toBeVisible();
});

test('a link to a note in a column far down the inbox opens the inbox there', async ({ page, scene }) => {
  const { seed, boardId, owner } = scene;
  for (let score = 0; score < 30; score++) seed.add('CARD', boardId, { location: inList(boardId, score) });
  const columnId = seed.add('COLUMN', boardId, { location: inList(boardId, 30) });
  const content = { textContent: convertSimpleStringToTiptapContent('Ferns') };
  const noteId = seed.add('CARD', columnId, { location: inList(columnId), content });
  await storeToken(page, owner.token);
  await page.goto(`/${boardId}?filter_ids=${noteId}`);
  await expect(page.locator('.MobileInbox .Card', { hasText: 'Ferns' })).toBeInViewport({ ratio: 1 });
});

test('a search leads to a board, where a document is written and the board shared', async ({ page, scene }) => {
  const { seed, boardId, owner, stores } = scene;
  const documentId = seed.add('DOCUMENT', boardId, {
    location: { parentId: boardId, section: 'INBOX', position: { score: 0 } },
  });
  addNote(scene, 'Far tree', 4, 300);
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap();
  await storeToken(page, owner.token);
  await page.goto(`/${owner.homeId}`);

  await page.locator('#mobile-more-button').tap();
  await tap('Search');
  await page.getByRole('textbox', { name: 'Search' }).fill('tree');
  await page.getByRole('link', { name: 'One tree' }).tap();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(getNote(page, 'One tree')).toBeVisible();
  const arrow = await getBox(page.getByRole('button', { name: '1 match out of view' }).locator('.PointerArrow'));
  expect(arrow.y + arrow.height).toBeLessThanOrEqual((await getBox(page.locator('.ClearSearchToast'))).y);

  await page.goto(`/element/${documentId}`);
  const text = page.locator('.MobileDocumentSheet .ProseMirror[contenteditable="true"]');
  await expect(text).toBeFocused();
  await page.getByRole('dialog').getByText('New Document').tap();
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.type('Trees\n');
  await expect(text).toBeFocused();
  await page.keyboard.type('Three birches');
  await tap('Close');
  await expect.poll(() => JSON.stringify(stores.elements.get(documentId)?.content)).toContain('Three birches');

  await tap('Share');
  await page.getByRole('tab', { name: 'Share read-only link' }).tap();
  await page.getByText('Read-only link', { exact: true }).tap();
  await expect(page.getByRole('button', { name: 'Copy link' })).toBeVisible();
  // The inbox, where the document lies, may still be on its way out.
  await page.getByRole('dialog', { name: 'Share this board' }).getByRole('button', { name: 'Close' }).tap();
  await tap('Back');
  await expect(page).toHaveURL(new RegExp(owner.homeId));
});

test('a step back closes what lies over the board, and opens nothing again', async ({ page, scene }) => {
  const { seed, boardId, owner } = scene;
  seed.add('DOCUMENT', boardId, { location: onCanvas(boardId, 4, 20), content: { title: 'Plan' } });
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap();
  const board = new RegExp(boardId);
  await storeToken(page, owner.token);
  await page.goto(`/${owner.homeId}`);
  await page.goto(`/${boardId}`);
  await expect(getNote(page, 'One tree')).toBeVisible();
  const sheet = page.getByRole('dialog');

  await tap('Add');
  await expect(page.locator('#element-tool-card')).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL(board);
  await tap('Unsorted');
  await expect(sheet).toBeVisible();
  await page.goBack();
  await expect(sheet).toHaveCount(0);
  await page.goForward();
  await tap('Share');
  await expect(sheet).toBeVisible();
  await page.reload();
  await expect(getNote(page, 'One tree')).toBeVisible();
  await tap('Share');
  await tap('Close');
  await expect(sheet).toHaveCount(0);
  await expect(page).toHaveURL(board);

  // The first click closes the tools, and the second comes before the browser has left their entry.
  await tap('Add');
  await expect(page.locator('#element-tool-card')).toBeVisible();
  await page.locator('.Document .icon-container').dblclick();
  await expect(page).toHaveURL(/element/);
  await tap('Close');
  await expect(page).toHaveURL(board);
  await page.goBack();
  await expect(page).toHaveURL(new RegExp(owner.homeId));
});

test('a step back closes a list or field that lies over a text, which goes on being written', async ({
  page,
  scene,
}) => {
  const { boardId, owner } = scene;
  await storeToken(page, owner.token);
  await page.goto(`/${owner.homeId}`);
  await page.goto(`/${boardId}`);
  const note = getNote(page, 'One tree');
  const text = note.locator('[contenteditable="true"]');
  await note.tap();
  await note.tap();
  await expect(text).toBeFocused();

  await page.keyboard.press('End');
  await page.keyboard.type(' @');
  const people = page.getByRole('listbox');
  await expect(people).toBeVisible();
  await page.goBack();
  await expect(people).toHaveCount(0);
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.press('ControlOrMeta+k');
  const address = page.getByPlaceholder('Enter a URL');
  await expect(address).toBeFocused();
  await page.goBack();
  await expect(address).toHaveCount(0);
  await expect(text).toBeFocused();
  await expect(text).toHaveText('One tree @');

  await page.goBack();
  await expect(page).toHaveURL(new RegExp(owner.homeId));
});

test('closing leads to the board from what was opened in a sheet, and a search leaves no step behind', async ({
  page,
  scene,
}) => {
  const { seed, boardId, owner } = scene;
  seed.add('DOCUMENT', boardId, { location: inList(boardId), content: { title: 'Plan' } });
  const board = new RegExp(boardId);
  const sheet = page.getByRole('dialog');
  await storeToken(page, owner.token);
  await page.goto(`/${owner.homeId}`);
  await page.goto(`/${boardId}`);

  for (const _time of ['first', 'second']) {
    await page.getByRole('button', { name: 'Unsorted' }).tap();
    await sheet.locator('.Document .icon-container').dblclick();
    await expect(page).toHaveURL(/element/);
    await page.getByRole('dialog', { name: 'Plan' }).getByRole('button', { name: 'Close' }).tap();
    await expect(page).toHaveURL(board);
    await expect(sheet).toHaveCount(0);
  }

  await page.locator('#mobile-more-button').tap();
  await page.getByRole('button', { name: 'Search', exact: true }).tap();
  await page.getByRole('textbox', { name: 'Search' }).fill('tree');
  await expect(page).toHaveURL(/tree/);
  await page.getByRole('button', { name: 'Close' }).tap();
  await expect(sheet).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL(new RegExp(owner.homeId));
  await expect(page.locator('.Board', { hasText: 'Courtyard garden' })).toBeVisible();
});

test('pictures that are added to a long list are shown there', async ({ page, scene }) => {
  const { seed, boardId, owner } = scene;
  for (let score = 0; score < 40; score++) {
    seed.add('CARD', boardId, { location: { parentId: boardId, section: 'INBOX', position: { score } } });
  }
  await storeToken(page, owner.token);
  await page.goto(`/${boardId}`);
  await page.locator('#mobile-new-element-button').tap();
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Image', exact: true }).tap();
  await (await chooser).setFiles('docs/board.png');
  await expect(page.locator('.InboxScrollableList .Image')).toBeInViewport();
});

test('what was thrown away in the inbox comes back by a finger that rests beside the rest', async ({ page, scene }) => {
  scene.seed.add('CARD', scene.boardId, { location: inList(scene.boardId) });
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);
  await page.getByRole('button', { name: 'Unsorted' }).tap();
  const note = page.locator('.InboxScrollableList .Card');
  await note.tap();
  await page.locator('.MobileContextMenuTool').tap();
  await page.getByRole('button', { name: 'Move to trash' }).tap();
  await expect(note).toHaveCount(0);
  await expect(page.getByRole('dialog')).toHaveCount(1);

  const browser = await page.context().newCDPSession(page);
  await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 195, y: 650 }] });
  const menu = page.getByRole('dialog', { name: 'Board menu' });
  await expect(menu).toBeVisible();
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await menu.getByRole('button', { name: 'Undo' }).tap();
  await expect(note).toBeVisible();
});

test('the last thing in the inbox stays in sight above the colors for it', async ({ page, scene }) => {
  const { seed, boardId, owner } = scene;
  for (let score = 0; score < 8; score++) seed.add('CARD', boardId, { location: inList(boardId, score) });
  await storeToken(page, owner.token);
  await page.goto(`/${boardId}`);
  await page.getByRole('button', { name: 'Unsorted' }).tap();
  const note = page.locator('.InboxScrollableList .Card').last();
  await note.tap();
  await page.getByRole('button', { name: 'Color', exact: true }).tap();

  const colors = page.locator('.Sheet.color-tool');
  await colors.getByRole('button', { name: 'Custom color' }).tap({ trial: true });
  const { y: colorsTop } = await getBox(colors);
  await expect.poll(async () => (await getBox(note)).y).toBeLessThan(colorsTop - 50);
});

test('a note in the inbox stays in sight when the keyboard rises, and its tools leave with the inbox', async ({
  page,
  scene,
}) => {
  const { seed, boardId, owner } = scene;
  for (let score = 0; score < 8; score++) seed.add('CARD', boardId, { location: inList(boardId, score) });
  await storeToken(page, owner.token);
  await page.goto(`/${boardId}`);
  await page.getByRole('button', { name: 'Unsorted' }).tap();
  const note = page.locator('.InboxScrollableList .Card').first();
  await note.tap();
  await note.tap();
  await expect(note.locator('[contenteditable="true"]')).toBeFocused();

  await page.evaluate(() => {
    for (const type of ['keyboardWillShow', 'keyboardDidShow'])
      dispatchEvent(Object.assign(new Event(type), { keyboardHeight: 336 }));
  });
  await expectSheetTop(page, 64);
  await expect(note).toBeInViewport({ ratio: 1 });

  await page.getByRole('button', { name: 'Close' }).tap();
  await expect(page.locator('#mobile-new-element-button')).toBeVisible();
});

test('what is dropped on the closed inbox is in sight there', async ({ page, scene }) => {
  await storeToken(page, scene.owner.token);
  await page.goto(`/${scene.boardId}`);
  await page.locator('#mobile-new-element-button').tap();
  const [tool, tab] = [
    await getBox(page.locator('#element-tool-task-list')),
    await getBox(page.locator('.InboxClosed')),
  ];
  await pull(page, tool.y + 20, tab.y + 20, tool.x + 20, tab.x + 20);
  await expectSheetTop(page, 360);
  await expect(page.locator('.InboxScrollableList [contenteditable="true"]')).toBeInViewport({ ratio: 1 });
});

test('Return goes on to the next invite, and a tap on the button takes the keyboard away', async ({ page, scene }) => {
  const { owner, origin } = scene;
  await verifyByLink(await getMailedLink(origin, owner.email), owner);
  await visitBoard(page, scene);
  await page.getByRole('button', { name: 'Share' }).tap();
  const field = page.getByRole('combobox');
  await field.tap();
  await page.keyboard.type('ines@example.com\n');
  await expect(page.getByRole('button', { name: 'Change access of ines@example.com' })).toBeVisible();
  await page.keyboard.type('omar@example.com');
  await page.getByRole('button', { name: 'Send invite' }).tap();
  await expect(page.getByRole('button', { name: 'Change access of omar@example.com' })).toBeVisible();
  await expect(field).not.toBeFocused();
});
