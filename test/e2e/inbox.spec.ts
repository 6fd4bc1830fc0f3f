import { expect, type Page } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList } from '#common/elements/testing/elementBuilder.ts';
import { drag, drop, moveDrag, reachTool, startDrag, waitForPaint } from './dragging.ts';
import { expectInbox, getEdge, getInboxNote, openInbox } from './inboxJourney.ts';
import { getBox } from './pageSteps.ts';
import { addNote, getNote, type Scene, test, visitBoard } from './scene.ts';

function addToInbox({ seed, boardId }: Scene, texts: string[]) {
  for (const [order, text] of texts.entries()) {
    const content = { textContent: convertSimpleStringToTiptapContent(text) };
    seed.add('CARD', boardId, { location: inList(boardId, order * 65536), content });
  }
}

const selectedTexts = (page: Page) => page.locator('#Inbox .Card.selected');

test('notes land where the drop place shows, in the same order for everybody', async ({ page, browser, scene }) => {
  test.slow();
  addToInbox(scene, ['A', 'B', 'C', 'D']);
  const second = await browser.newPage();
  await visitBoard(page, scene);
  await visitBoard(second, scene);
  await openInbox(page);
  const edge = (text: string, side: 'above' | 'below') => getEdge(getInboxNote(page, text), side);

  await test.step('one note down its own list', async () => {
    const belowC = await edge('C', 'below');
    await startDrag(page, getInboxNote(page, 'A'));
    await moveDrag(page, await edge('B', 'above'));
    await expect(page.locator('.ListDropPreview')).toHaveCount(0);
    await moveDrag(page, belowC);
    await expect(page.locator('.ListDropPreview + .ListElement')).toHaveText('D');
    await drop(page);
    await expectInbox(page, ['B', 'C', 'A', 'D']);
  });

  await test.step('a range, to the top', async () => {
    await getInboxNote(page, 'D').click();
    await getInboxNote(page, 'A').click({ modifiers: ['Shift'] });
    await drag(page, getInboxNote(page, 'D'), await edge('B', 'above'));
    await expectInbox(page, ['A', 'D', 'B', 'C']);
  });

  await test.step('from the canvas, from the toolbar and by a double click', async () => {
    await drag(page, getNote(page, 'One tree'), await edge('D', 'below'));
    await drag(page, await reachTool(page, 'card'), await edge('A', 'above'));
    await expect(page.locator('#Inbox [contenteditable="true"]')).toBeFocused();
    await page.keyboard.type('First');
    await page.locator('#Inbox .List').dblclick({ position: { x: 100, y: 500 } });
    await page.keyboard.type('Last');
    await page.keyboard.press('Escape');
  });

  const order = ['First', 'A', 'D', 'One tree', 'B', 'C', 'Last'];
  await expectInbox(page, order);
  await expectInbox(second, order);
  await second.reload();
  await expectInbox(second, order);

  await test.step('closed by somebody else, it waits for the typing to end', async () => {
    await page.keyboard.press('Enter');
    await expect(page.locator('#Inbox [contenteditable="true"]')).toBeFocused();
    await second.getByRole('button', { name: 'Close', exact: true }).click();
    await drag(second, second.locator('#element-tool-card'), { x: 400, y: 400 });
    await expect(page.locator('.CanvasElement')).toHaveCount(1);
    await expectInbox(page, order);
    await page.keyboard.press('Escape');
    await expect(page.locator('.InboxClosed')).toBeVisible();
  });
  await second.close();
});

test('the marquee and the keys select in the inbox, and the closed tab beside the board takes a drop', async ({
  page,
  scene,
}) => {
  addToInbox(scene, ['A', 'B', 'C']);
  addNote(scene, 'Bench', 4, 20);
  await visitBoard(page, scene);
  const [tab, canvas] = await Promise.all(
    ['.InboxClosed', '#canvas-viewport'].map((each) => getBox(page.locator(each))),
  );
  expect(tab.x).toBeGreaterThanOrEqual(canvas.x + canvas.width);
  await getNote(page, 'One tree').click();
  await drag(page, getNote(page, 'One tree'), page.locator('.InboxClosed'));
  await page.keyboard.press('Delete');
  await expect(page.locator('.InboxClosed')).toHaveText('Unsorted 4');
  await openInbox(page);

  const inC = await getEdge(getInboxNote(page, 'C'), 'below');
  await page.mouse.move(inC.x + 50, inC.y + 200);
  await page.mouse.down();
  await page.mouse.move(inC.x, inC.y, { steps: 4 });
  await page.mouse.up();
  await expect(selectedTexts(page)).toHaveText(['C', 'One tree']);

  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Shift+ArrowDown');
  await expect(selectedTexts(page)).toHaveText(['B', 'C']);
  await page.keyboard.press('ControlOrMeta+Shift+ArrowUp');
  await expectInbox(page, ['B', 'C', 'A', 'One tree']);
  await page.keyboard.press('ControlOrMeta+a');
  await expect(selectedTexts(page)).toHaveCount(4);

  await getNote(page, 'Bench').click();
  await page.keyboard.press('ControlOrMeta+x');
  await expect(getNote(page, 'Bench')).toHaveCount(0);
  await page.keyboard.press('ControlOrMeta+v');
  await expect(getNote(page, 'Bench'), 'the keys follow a click to the canvas').toBeVisible();
});

test('the inbox stays open while a to-do is written in it, and closes after that', async ({ page, scene }) => {
  await visitBoard(page, scene);
  await drag(page, page.locator('#element-tool-task-list'), page.locator('.InboxClosed'));
  await page.keyboard.type('Order soil');
  await expect(page.locator('#Inbox .Task')).toHaveText('Order soil');
  await page.keyboard.press('Escape');
  await expect(page.locator('.InboxClosed')).toHaveText('Unsorted 1');
});

test('a note from the inbox lands under the pointer on a zoomed canvas', async ({ page, scene }) => {
  addToInbox(scene, ['Bench']);
  await visitBoard(page, scene);
  await openInbox(page);
  const { width: fullWidth = 0 } = (await getNote(page, 'One tree').boundingBox()) ?? {};
  for (const _step of [1, 2]) await page.keyboard.press('ControlOrMeta+-');
  await expect.poll(async () => (await getNote(page, 'One tree').boundingBox())?.width).toBeLessThan(fullWidth * 0.9);

  await drag(page, getInboxNote(page, 'Bench'), { x: 500, y: 400 });

  const getMissedBy = async () => {
    const { x = 0, width = 0 } = (await getNote(page, 'Bench').boundingBox()) ?? {};
    return Math.abs(x + width / 2 - 500);
  };
  await expect.poll(getMissedBy).toBeLessThan(8);
});

test('a long inbox draws only what is near, and opens again where it was left', async ({ page, scene }) => {
  addToInbox(
    scene,
    Array.from({ length: 600 }, (_, order) => `Note ${order}${' with more words'.repeat(order % 7)}`),
  );
  await visitBoard(page, scene);
  await openInbox(page);
  await expect(page.locator('#Inbox .ListElement')).toHaveCount(600);

  await getInboxNote(page, 'Note 0').click();
  await page.locator('#Inbox .ListElement').nth(490).scrollIntoViewIfNeeded();
  const note = getInboxNote(page, 'Note 490');
  await expect(note).toBeInViewport();
  await expect.poll(() => page.locator('#Inbox .Card').count()).toBeLessThan(60);
  await expect(selectedTexts(page), 'the note in hand stays drawn').toHaveText('Note 0');
  await waitForPaint(page);
  const { y = 0 } = (await note.boundingBox()) ?? {};

  await page.getByRole('button', { name: 'Close', exact: true }).click();
  await openInbox(page);
  await expect(page.locator('#Inbox .ListElement')).toHaveCount(600);
  expect(Math.abs(((await note.boundingBox())?.y ?? 0) - y)).toBeLessThan(2);
});

test('a range that reaches far out of view moves in its order, and the list stays put', async ({ page, scene }) => {
  const texts = Array.from({ length: 200 }, (_, order) => `Note ${order}`);
  addToInbox(scene, texts);
  await visitBoard(page, scene);
  await openInbox(page);
  const rows = page.locator('#Inbox .ListElement');

  await getInboxNote(page, 'Note 2').click();
  await rows.nth(150).scrollIntoViewIfNeeded();
  await getInboxNote(page, 'Note 149').click({ modifiers: ['Shift'] });
  await drag(page, getInboxNote(page, 'Note 149'), await getEdge(getInboxNote(page, 'Note 151'), 'below'));
  await waitForPaint(page);
  await expect(getInboxNote(page, 'Note 149')).toBeInViewport();

  await page.getByText('Home').click();
  await expect(page.locator('.InboxClosed')).toBeVisible();
  await page.goBack();
  await expect(getInboxNote(page, 'Note 149')).toBeInViewport();

  await rows.first().scrollIntoViewIfNeeded();
  for (const [row, note] of [0, 1, 150, 151, 2, 3].entries()) await expect(rows.nth(row)).toHaveText(`Note ${note}`);
});
