import { devices, expect, type Locator, type Page } from '@playwright/test';
import { convertSimpleStringToTiptapContent as say } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { startFaultyProxy } from '../support/faultyProxy.ts';
import { waitUntilCached } from './localCache.ts';
import { writeNote } from './noteJourney.ts';
import { RECONNECTION } from './offlineFixtures.ts';
import { die, getBox, hide } from './pageSteps.ts';
import { addNote, getNote, join, test, visitBoard } from './scene.ts';

const getHeaderTitle = (page: Page) => page.locator('.CurrentBoardHeaderTitle .text');
const getTileTitle = (page: Page) => page.locator('.CanvasElement .Board .EditableTitle .text');
const getLabel = (page: Page) => page.locator('.LineLabel .text');
const getComposer = (page: Page) => page.locator('.CommentComposer');
const getCells = (page: Page) => page.locator('.CanvasElement .TableRow > *');

async function editSelected(target: Locator) {
  await target.click();
  await expect(target.page().locator('.selected').first()).toBeVisible();
  await target.click();
  await expect(target.page().getByRole('textbox')).toBeFocused();
}

test('a page that dies takes the words of the last five seconds with it, and no others', async ({ context, scene }) => {
  const { seed, boardId } = scene;
  const tileId = seed.add('BOARD', boardId, { location: onCanvas(boardId, 50, 4), content: { title: 'Shed' } });
  const line = { start: { x: 0, y: 0 }, end: { x: 30, y: 0 }, lineLabel: 'Path', lineLabelEnabled: true };
  seed.add('LINE', boardId, { location: onCanvas(boardId, 50, 30), content: line });
  const tableContent = { data: [[{ value: 'Oak' }, { value: 'Elm' }]], colWidthsGU: [12, 12] };
  seed.add('TABLE', boardId, { location: onCanvas(boardId, 10, 40), content: { tableContent, width: 24 } });

  seed.add('COMMENT_THREAD', boardId, { location: onCanvas(boardId, 60, 40) });

  await context.clock.install();
  const [header, label, tile, table, thread, next] = await Promise.all(
    Array.from({ length: 6 }, async () => visitBoard(await context.newPage(), scene)),
  );
  await getHeaderTitle(header).click();
  await header.keyboard.type('Orchard');
  await editSelected(getLabel(label));
  await label.keyboard.type('Gravel');
  await editSelected(getTileTitle(tile));
  await tile.keyboard.type('Greenhouse');
  await getComposer(thread).click();
  await expect(getComposer(thread).locator('[contenteditable=true]')).toBeFocused();
  await thread.keyboard.type('Which kind?');
  const { x, y } = await getBox(getCells(table).first());
  for (let click = 0; click < 2; click++) await table.mouse.click(x + 10, y + 10, { delay: 50 });
  await table.keyboard.type('Discarded');
  await context.clock.runFor(5000);
  await table.keyboard.press('Escape');
  await table.keyboard.press('ArrowRight');
  await table.keyboard.type('Ash');
  await context.clock.runFor(5000);

  for (const page of [header, label, tile, table, thread]) await die(page);
  seed.change(tileId, { content: { title: 'Barn' } });
  await next.reload();
  await expect(getHeaderTitle(next)).toHaveText('Orchard');
  await expect(getLabel(next)).toHaveText('Gravel');
  await expect(getCells(next)).toHaveText(['Oak', 'Ash']);
  await expect(getTileTitle(next)).toHaveText('Barn');
  await expect(getComposer(next)).toContainText('Which kind?');
});

test.describe('on a line that breaks', () => {
  test.use({ serviceWorkers: 'allow' });

  test('what a page has taken with it is there again before the line is, and then beside what others have done', async ({
    context,
    browser,
    scene,
  }) => {
    test.slow();
    const { seed, boardId } = scene;
    const noteId = addNote(scene, 'Socks', 40, 4);
    seed.add('COMMENT_THREAD', boardId, { location: onCanvas(boardId, 60, 40) });
    const toTable = (...cells: string[]) => ({
      tableContent: { data: [cells.map((value) => ({ value }))], colWidthsGU: [12, 12] },
      width: 24,
    });
    const tableId = seed.add('TABLE', boardId, {
      location: onCanvas(boardId, 10, 40),
      content: toTable('Train', 'Hotel'),
    });
    const line = await startFaultyProxy(Number(new URL(scene.origin).port));
    const open = async () => visitBoard(await context.newPage(), { ...scene, origin: line.origin });
    const note = await open();
    await waitUntilCached(note);
    const [table, thread] = [await open(), await open()];

    line.cut();
    await getNote(note, 'Socks').click();
    await note.keyboard.press('Enter');
    await expect(note.locator('.Card [contenteditable=true]')).toBeFocused();
    await note.keyboard.type(' and shoes');
    const { x, y } = await getBox(getCells(table).first());
    for (let click = 0; click < 2; click++) await table.mouse.click(x + 10, y + 10, { delay: 50 });
    await table.keyboard.type('Bus');
    await getComposer(thread).click();
    await expect(getComposer(thread).locator('[contenteditable=true]')).toBeFocused();
    await thread.keyboard.type('Which kind?');
    await writeNote(thread, 'Tickets', { x: 1000, y: 300 });
    for (const page of [note, table, thread]) await hide(page);
    await note.waitForTimeout(300);
    for (const page of [note, table, thread]) await die(page);

    const next = await open();
    await expect(getNote(next, 'Tickets')).toBeVisible();
    await expect(getNote(next, 'Socks and shoes')).toBeVisible(RECONNECTION);
    await expect(getCells(next)).toHaveText(['Bus', 'Hotel']);
    await expect(getComposer(next)).toContainText('Which kind?');

    seed.change(noteId, { content: { textContent: say('Warm Socks') } });
    seed.change(tableId, { content: toTable('Train', 'Tent') });
    const other = await join(browser, scene, 'Kim');
    line.mend();
    for (const page of [next, other]) {
      await expect(getNote(page, /^Warm Socks and shoes$/)).toBeVisible(RECONNECTION);
      await expect(getCells(page)).toHaveText(['Bus', 'Tent']);
    }
    await expect(getComposer(next)).toContainText(/^Which kind\?$/);
    await line.dispose();
  });
});

test('a page whose code is gone with an update loads the new one unasked, and keeps a comment that is being written', async ({
  page,
  scene,
}) => {
  scene.seed.add('COMMENT_THREAD', scene.boardId, { location: onCanvas(scene.boardId, 60, 40) });
  await visitBoard(page, scene);
  await getComposer(page).click();
  await expect(getComposer(page).locator('[contenteditable=true]')).toBeFocused();
  await page.keyboard.type('Which kind?');
  const dialogs: string[] = [];
  page.on('dialog', (dialog) => dialogs.push(dialog.type()) && dialog.accept());

  const isUpdated = page.waitForEvent('framenavigated').then(() => page.unrouteAll());
  await page.route(`${scene.origin}/`, (route) => route.fulfill({ body: '<script src="/assets/new.js">' }));
  await page.route('**/assets/*', (route) => route.fulfill({ status: 404 }));
  await page.keyboard.press('ControlOrMeta+f');
  // The page loads the new code only when nobody writes.
  await page.evaluate(() => document.activeElement instanceof HTMLElement && document.activeElement.blur());
  await isUpdated;
  await page.reload();

  await expect(getComposer(page)).toContainText('Which kind?');
  expect(dialogs).toEqual([]);
});

test.describe('on a phone', () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  test.use(phone);

  test('a page that dies while a quick note is written leaves it to the next', async ({ context, scene }) => {
    const openQuickNotes = async () => {
      const page = await visitBoard(await context.newPage(), scene);
      await page.getByText('Quick notes').tap();
      return page;
    };
    const page = await openQuickNotes();
    await page.locator('#mobile-new-element-button').tap();
    await page.getByRole('button', { name: 'Note', exact: true }).tap();
    await expect(page.getByRole('textbox', { name: 'Text' })).toBeFocused();
    await page.keyboard.type('One denarius');
    await hide(page);
    await die(page);

    const next = await openQuickNotes();
    await expect(next.locator('.MobileQuickNotesPage')).toContainText('One denarius');
  });
});
