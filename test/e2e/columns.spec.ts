import { expect, type Locator, type Page } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { drag, drop, moveDrag, reachTool, startDrag, waitForPaint } from './dragging.ts';
import { dragFiles } from './dropFiles.ts';
import { expectInbox, getEdge, openInbox } from './inboxJourney.ts';
import { addNote, join, type Scene, test, visitBoard } from './scene.ts';

function addColumn({ seed, boardId }: Scene, texts: string[]) {
  const id = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 50, 4), content: { title: 'Planting' } });
  for (const [order, text] of texts.entries()) {
    const content = { textContent: convertSimpleStringToTiptapContent(text) };
    seed.add('CARD', id, { location: inList(id, order * 65536), content });
  }
  return id;
}

const getColumn = (page: Page) => page.locator('[data-element-id] .Column:not(.WorkspaceDragLayer *)');
const getTitle = (page: Page) => getColumn(page).locator('.column-title');
const getCard = (page: Page, text: string) =>
  page.locator('.CanvasElement .Card').filter({ has: page.getByText(text, { exact: true }) });
const expectCards = (page: Page, texts: string[]) => expect(getColumn(page).locator('.Card')).toHaveText(texts);
const undo = (page: Page) => page.keyboard.press('Control+z');

async function getBox(locator: Locator) {
  const box = await locator.boundingBox();
  if (!box) throw new Error(`Not on screen: ${locator}`);
  return { ...box, bottom: box.y + box.height };
}

test('a column from the toolbar is named and filled, and an onlooker sees the same', async ({
  page,
  browser,
  scene,
}) => {
  test.slow();
  await visitBoard(page, scene);
  const onlooker = await visitBoard(await browser.newPage(), scene);

  await drag(page, await reachTool(page, 'column'), { x: 600, y: 200 });
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.type('Planting\n');
  await drag(page, getCard(page, 'One tree'), getColumn(page).locator('.EmptyListPlaceholder'));
  await getColumn(page).locator('.ColumnBottomDropArea').dblclick();
  await expect(page.locator('[contenteditable=true]')).toBeFocused();
  await page.keyboard.type('Ferns');
  await page.mouse.click(300, 600);
  await drag(page, await reachTool(page, 'board'), getTitle(page));
  await page.keyboard.type('Seeds\n');

  await expect(getColumn(onlooker).locator('.ListElement')).toHaveText([/Seeds/, 'One tree', 'Ferns']);
  await expect(getColumn(onlooker).locator('.column-header')).toHaveText('Planting1 board, 2 cards');

  await test.step('a board in it takes drops', async () => {
    await drag(page, getCard(page, 'Ferns'), getColumn(page).locator('.Board'));
    await expectCards(onlooker, ['One tree']);
    await undo(page);
    await expectCards(onlooker, ['One tree', 'Ferns']);
  });

  await test.step('it is copied and trashed with all that it holds', async () => {
    await getTitle(page).click();
    await page.keyboard.press('Control+d');
    await expectCards(onlooker, ['One tree', 'Ferns', 'One tree', 'Ferns']);
    await expectCards(page, ['One tree', 'Ferns', 'One tree', 'Ferns']);
    await page.keyboard.press('Delete');
    await expect(getColumn(onlooker)).toHaveCount(1);
    await undo(page);
    await expect(getColumn(onlooker).locator('.Board')).toHaveCount(2);
  });
});

for (const [zoom, keys] of [
  ['at full size', []],
  ['zoomed out', ['Control+-', 'Control+-', 'Control+-']],
] as const) {
  test(`notes land in a column where the drop place shows, ${zoom}`, async ({ page, scene }) => {
    addColumn(scene, ['A', 'B', 'C', 'D']);
    await visitBoard(page, scene);
    for (const key of keys) await page.keyboard.press(key);
    // A hover waits for the zoom to come to rest.
    await getCard(page, 'A').hover();
    const edge = (text: string, side: 'above' | 'below') => getEdge(getCard(page, text), side);

    const belowC = await edge('C', 'below');
    await startDrag(page, getCard(page, 'A'));
    await moveDrag(page, belowC);
    await expect(page.locator('.ListDropPreview + .ListElement')).toHaveText('D');
    await drop(page);
    await expectCards(page, ['B', 'C', 'A', 'D']);

    await test.step('a drop on its own place leaves nothing to undo', async () => {
      await drag(page, getCard(page, 'C'), await edge('C', 'below'));
      await undo(page);
      await expectCards(page, ['A', 'B', 'C', 'D']);
    });

    await test.step('a range goes to the foot, and a note out onto the canvas', async () => {
      await getCard(page, 'A').click();
      await getCard(page, 'B').click({ modifiers: ['Shift'] });
      await drag(page, getCard(page, 'B'), page.locator('.ColumnBottomDropArea'));
      await expectCards(page, ['C', 'D', 'A', 'B']);

      const from = await getBox(getCard(page, 'C'));
      await drag(page, { x: from.x + 20, y: from.y + 10 }, { x: from.x + 420, y: from.y + 10 });
      await expectCards(page, ['D', 'A', 'B']);
      expect(Math.abs((await getBox(getCard(page, 'C'))).x - from.x - 400)).toBeLessThan(10);
    });

    await getCard(page, 'D').click();
    await page.keyboard.press('Control+d');
    await expectCards(page, ['D', 'D', 'A', 'B']);
  });
}

test('a note dropped on the lowest edge of an empty column, or on its button, goes into it', async ({
  page,
  scene,
}) => {
  addColumn(scene, []);
  addNote(scene, 'A', 4, 30);
  await visitBoard(page, scene);
  const { x, bottom } = await getBox(getColumn(page));
  await drag(page, getCard(page, 'One tree'), { x: x + 60, y: bottom - 3 });
  await drag(page, getCard(page, 'A'), page.getByRole('button', { name: 'Collapse column' }));
  await expectCards(page, ['A', 'One tree']);
});

test('a note that partly covers a column can be nudged there, and dropped into the column', async ({ page, scene }) => {
  addColumn(scene, ['A']);
  addNote(scene, 'Overlaps', 40, 8);
  await visitBoard(page, scene);
  const column = await getBox(getColumn(page));
  const { y } = await getBox(getCard(page, 'Overlaps'));
  await drag(page, { x: column.x + 40, y: y + 10 }, { x: column.x + 60, y: y + 16 });
  await expectCards(page, ['A']);
  await drag(page, { x: column.x + 20, y: y + 16 }, { x: column.x + 100, y: y + 22 });
  await expect(getColumn(page).locator('.Card')).toHaveCount(2);
});

test('the color strip of a note in a column takes no room from its text', async ({ page, scene }) => {
  const columnId = addColumn(scene, ['Fern']);
  const content = { textContent: convertSimpleStringToTiptapContent('Ivy'), color: 'GREEN' };
  scene.seed.add('CARD', columnId, { location: inList(columnId, 65536), content });
  await visitBoard(page, scene);
  const [plain, marked] = [await getBox(getCard(page, 'Fern')), await getBox(getCard(page, 'Ivy'))];
  const strip = await getBox(getCard(page, 'Ivy').locator('.ColorBar'));
  expect(marked.height - plain.height).toBeCloseTo(strip.height, 0);
});

test('rows slide aside for the drop place', async ({ page, scene }) => {
  addColumn(scene, ['A', 'B']);
  await visitBoard(page, scene);
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Animation.setPlaybackRate', { playbackRate: 0 });
  const before = await getBox(getCard(page, 'B'));

  await startDrag(page, getCard(page, 'One tree'));
  await moveDrag(page, await getEdge(getCard(page, 'B'), 'above'));
  await expect(page.locator('.ListDropPreview + .ListElement')).toHaveText('B');
  expect((await getBox(getCard(page, 'B'))).y).toBeCloseTo(before.y, -0.5);

  await devTools.send('Animation.setPlaybackRate', { playbackRate: 1 });
  await expect.poll(async () => (await getBox(getCard(page, 'B'))).y).toBeGreaterThan(before.bottom);
});

test('no drop place is shown once a card takes what rests on it', async ({ page, scene }) => {
  addColumn(scene, ['A', 'B']);
  await visitBoard(page, scene);
  await startDrag(page, page.locator('#element-tool-comment-thread'));
  await expect(async () => {
    await moveDrag(page, await getEdge(getCard(page, 'A'), 'below'));
    await expect(page.locator('.attach-mode-drop-padding')).toBeAttached({ timeout: 1000 });
  }).toPass();
  await expect(page.locator('.ListDropPreview')).toBeHidden();
});

test('a comment that rests at a place in a column goes there, and does not become a pin', async ({ page, scene }) => {
  addColumn(scene, ['A', 'B']);
  await visitBoard(page, scene);
  const place = await getEdge(getCard(page, 'B'), 'above');
  await startDrag(page, page.locator('#element-tool-comment-thread'));
  for (let restedFor = 0; restedFor < 1500; restedFor += 100) {
    await moveDrag(page, place);
    await page.waitForTimeout(100);
  }
  await drop(page);
  await expect(getColumn(page).locator('.ListElement').nth(1).locator('.CommentThread')).toBeVisible();
});

test('the note under a column keeps its distance, for everybody', async ({ page, browser, scene }) => {
  test.slow();
  addColumn(scene, ['A', 'B']);
  addNote(scene, 'Bench', 50, 21);
  await visitBoard(page, scene);
  const onlooker = await visitBoard(await browser.newPage(), scene);

  const expectGap = (...texts: string[]) =>
    expect(async () => {
      for (const each of [page, onlooker]) {
        expect(await getColumn(each).locator('.Card').allTextContents()).toEqual(texts);
        const gap = (await getBox(getCard(each, 'Bench'))).y - (await getBox(getColumn(each))).bottom;
        expect(gap).toBeGreaterThanOrEqual(0);
        if (texts.length > 0) expect(gap).toBeLessThan(40);
      }
    }).toPass({ timeout: 5000 });

  await drag(page, getCard(page, 'One tree'), await getEdge(getCard(page, 'B'), 'above'));
  await expectGap('A', 'One tree', 'B');
  await undo(page);
  await expectGap('A', 'B');

  await getCard(page, 'B').click();
  await page.keyboard.press('Control+Enter');
  await expect(page.locator('[contenteditable=true]')).toBeFocused();
  await page.keyboard.type('x\n\ny');
  await page.keyboard.press('Escape');
  await expectGap('A', 'B', 'xy');
  await page.keyboard.press('Delete');
  await expectGap('A', 'B');

  await page.getByRole('button', { name: 'Collapse column' }).click();
  await expectGap();
  await drag(page, getCard(page, 'One tree'), getColumn(page));
  await page.getByRole('button', { name: 'Expand column' }).click();
  await expectGap('A', 'B', 'One tree');
});

test('what stands below a row of notes makes way when they are grouped, and comes back with them', async ({
  page,
  scene,
}) => {
  const texts = ['Elm', 'Oak', 'Ash'];
  for (const [index, text] of texts.entries()) addNote(scene, text, 4 + index * 40, 10);
  addNote(scene, 'Bench', 4, 18);
  await visitBoard(page, scene);
  const { y } = await getBox(getCard(page, 'Bench'));

  for (const text of texts) await getCard(page, text).click({ modifiers: ['Control'] });
  await page.keyboard.press('Control+Alt+g');
  await expectCards(page, texts);
  await expect
    .poll(async () => (await getBox(getCard(page, 'Bench'))).y - (await getBox(getColumn(page))).bottom)
    .toBeGreaterThanOrEqual(0);
  await page.keyboard.press('Escape');
  await undo(page);
  await expect(getColumn(page)).toHaveCount(0);
  await expect.poll(async () => (await getBox(getCard(page, 'Bench'))).y).toBe(y);
});

test('notes on a picture are grouped there, under what a colleague has laid on them', async ({
  page,
  browser,
  scene,
}) => {
  const { seed, boardId } = scene;
  const image = { original: '/apple-touch-icon.png', width: 400, height: 400 };
  seed.add('IMAGE', boardId, { location: onCanvas(boardId, 42, 10, -1), content: { image, width: 40 } });
  addNote(scene, 'Elm', 44, 10);
  addNote(scene, 'Oak', 44, 16);
  addNote(scene, 'Bench', 44, 23);
  addNote(scene, 'Label', 65, 23);
  await visitBoard(page, scene);
  const colleague = await join(browser, scene, 'Ann');
  const getTops = () =>
    Promise.all(
      [page.locator('.CanvasElement .Image'), getCard(page, 'Label'), getCard(page, 'Bench')].map(
        async (locator) => (await getBox(locator)).y,
      ),
    );
  const [, start] = await getTops();
  await getCard(colleague, 'Label').click();
  await colleague.keyboard.press('Shift+ArrowUp');
  await getCard(colleague, 'One tree').click();
  await expect.poll(async () => (await getTops())[1]).toBeLessThan(start);
  const [picture, label, bench] = await getTops();

  for (const text of ['Elm', 'Oak']) await getCard(page, text).click({ modifiers: ['Control'] });
  await page.keyboard.press('Control+Alt+g');
  await expectCards(page, ['Elm', 'Oak']);
  await expect.poll(async () => (await getTops())[2]).toBeGreaterThan(bench);
  // What others have changed is looked at after a moment of rest.
  await page.waitForTimeout(800);
  expect((await getTops()).slice(0, 2)).toEqual([picture, label]);
});

test('a long column pushes its neighbour all the way, and is drawn when only its foot is in view', async ({
  page,
  scene,
}) => {
  const id = addColumn(
    scene,
    Array.from({ length: 150 }, (_, order) => `Plant ${order}`),
  );
  const benchId = addNote(scene, 'Bench', 50, 10);
  await visitBoard(page, scene);
  await page.getByRole('button', { name: 'Collapse column' }).click();
  await expect.poll(() => scene.stores.elements.get(id)?.content).toMatchObject({ collapsed: true });

  await page.getByRole('button', { name: 'Expand column' }).click();
  await expect(getColumn(page).locator('.Card')).toHaveCount(150);
  await expect.poll(() => scene.stores.elements.get(benchId)?.location?.position?.y).toBeGreaterThan(150 * 4.5);

  await getCard(page, 'Plant 149').scrollIntoViewIfNeeded();
  await getCard(page, 'Bench').click();
  await page.reload();
  await expect(getCard(page, 'Plant 149')).toBeInViewport();
});

test('a marquee is grouped into a column, which is resized and put among the unsorted', async ({ page, scene }) => {
  addNote(scene, 'Bench', 10, 20);
  await visitBoard(page, scene);
  await page.mouse.move(600, 500);
  await page.mouse.down();
  await page.mouse.move(200, 130, { steps: 3 });
  await waitForPaint(page);
  await page.mouse.up();
  await page.keyboard.press('Control+Alt+g');
  await expectCards(page, ['One tree', 'Bench']);
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.press('Escape');

  const { width } = await getBox(getCard(page, 'Bench'));
  const getGrowth = async () => (await getBox(getCard(page, 'Bench'))).width - width;
  const grip = page.locator('.ElementResizeHandle');
  await drag(page, grip, { x: 700, y: 500 });
  expect(await getGrowth()).toBeGreaterThan(200);
  await drag(page, grip, { x: 200, y: 300 });
  expect(await getGrowth()).toBe(0);
  await undo(page);
  await expect.poll(getGrowth).toBeGreaterThan(200);
  await grip.dblclick();
  await expect.poll(getGrowth).toBe(0);

  await openInbox(page);
  await drag(page, getTitle(page), page.locator('#Inbox'));
  await expectInbox(page, ['One tree', 'Bench']);

  await test.step('another column passes through it to the list around', async () => {
    await startDrag(page, await reachTool(page, 'column'));
    await moveDrag(page, page.locator('#Inbox .Card').last());
    await expect(page.locator('.InboxScrollableList > .List > .ListDropPreview')).toBeVisible();
    await drop(page);
    await expect(getTitle(page)).toHaveCount(2);
    await expect(page.locator('.Column .Column')).toHaveCount(0);
  });
});

test('a column folds and unfolds while it is selected, and turns into a board and, from inside that, back', async ({
  page,
  scene,
}) => {
  const columnId = addColumn(scene, ['Ferns']);
  await visitBoard(page, scene);
  await getTitle(page).click();
  await page.getByRole('button', { name: 'Collapse column' }).click();
  await expectCards(page, []);
  const { x, y } = await getBox(getColumn(page));
  const plan = { name: 'plan.txt', type: 'text/plain', data: 'Plant in May' };
  for (const steps of [['dragenter'], ['dragover', 'drop']]) await dragFiles(page, [plan], x + 9, y + 9, steps);
  await page.getByRole('button', { name: 'Expand column' }).click();
  await expectCards(page, ['Ferns']);
  await expect(getColumn(page).locator('.ListElement').last()).toContainText('plan.txt');

  const fern = getColumn(page).locator('.Card');
  await fern.click();
  await fern.click();
  await page.keyboard.type(' and moss');
  await page.getByRole('button', { name: 'Collapse column' }).click();
  await expectCards(page, []);
  await undo(page);
  await expectCards(page, ['Ferns and moss']);
  await undo(page);
  await expectCards(page, ['Ferns']);

  await getTitle(page).click({ button: 'right' });
  await page.getByText('Convert to board').click();
  await page.locator('.board-tile', { hasText: 'Planting' }).locator('.drag-handle').dblclick();
  await expectInbox(page, ['Ferns']);
  await undo(page);
  await expectCards(page, ['Ferns']);
  expect(page.url()).toContain(scene.boardId);

  // Somebody may have noted its address while it was a board.
  await page.goto(`/${columnId}`);
  await expectCards(page, ['Ferns']);
  expect(page.url()).toContain(scene.boardId);
});

test('a collapsed column marks what is new inside it', async ({ page, scene }) => {
  const columnId = addColumn(scene, []);
  const noteId = scene.seed.add('CARD', columnId, { location: inList(columnId) });
  const details = { elementChanges: { [noteId]: { message: 'CREATED' } } };
  const { boardId: elementId, owner } = scene;
  const notifications = [{ _id: 'new', type: 'BOARD_UPDATE', userId: owner.userId, elementId, timestamp: 1, details }];
  await page.context().route('**/notifications?*', (route) => route.fulfill({ json: { notifications } }));
  await visitBoard(page, scene);

  const dot = page.locator('.Column > .ActivityDot');
  await expect(dot).toHaveCount(0);
  await page.getByRole('button', { name: 'Collapse column' }).click();
  await expect(dot).toBeVisible();
});
