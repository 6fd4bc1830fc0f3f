import { expect, type Locator, type Page } from '@playwright/test';
import { range } from 'es-toolkit';
import { DOUBLE_CLICK_MS } from '#client/utils/dom/yieldToDoubleClick.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { drag, drop, holdTimers, moveDrag, startDrag } from './dragging.ts';
import { dragFiles } from './dropFiles.ts';
import { getBox, getButton, waitForZoom } from './pageSteps.ts';
import { addNote, getNote, storeToken, test, visitBoard } from './scene.ts';

/** In pixels. A line stops a little short of what it joins. */
const NEAR = 12;

const getPath = (page: Page) => page.locator('.CanvasElement .svg-line .line-path');

/** A point of the drawn line in the window, from 0 at its start to 1 at its end. */
const getPointOfLine = (page: Page, share: number) =>
  getPath(page).evaluate((path: SVGPathElement, share) => {
    const { x, y } = path.getPointAtLength(path.getTotalLength() * share).matrixTransform(path.getScreenCTM() ?? {});
    return { x, y };
  }, share);

async function getGapToEnd(page: Page, element: Locator) {
  const [{ x, y }, box] = [await getPointOfLine(page, 1), await element.boundingBox()];
  if (!box) return Infinity;
  return Math.abs(Math.max(box.x - x, x - box.x - box.width, box.y - y, y - box.y - box.height));
}

const expectEndAt = (page: Page, element: Locator) => expect.poll(() => getGapToEnd(page, element)).toBeLessThan(NEAR);

test('a line drawn out of a note follows the one it joins, and an onlooker sees it', async ({
  page,
  browser,
  scene,
}) => {
  test.slow();
  addNote(scene, 'Bench', 60, 30);
  await visitBoard(page, scene);
  const onlooker = await visitBoard(await browser.newPage(), scene);
  const bench = getNote(page, 'Bench');

  await getNote(page, 'One tree').click();
  await startDrag(page, page.locator('.QuickLineHandle'));
  await page.keyboard.press('Escape');
  await page.mouse.up();
  await expect(getPath(page)).toHaveCount(0);
  await drag(page, page.locator('.QuickLineHandle'), bench);
  await expectEndAt(page, bench);
  await page.keyboard.type('deep');
  await page.keyboard.press('Shift+Enter');
  await page.keyboard.type('shade\n');
  await expect(onlooker.locator('.LineLabel')).toHaveText('deep shade');

  await startDrag(page, bench);
  await moveDrag(page, { x: 500, y: 650 });
  await expectEndAt(page, page.locator('.ElementDragPreview .Card'));
  await drop(page);
  await expect
    .poll(() =>
      getNote(onlooker, 'Bench')
        .boundingBox()
        .then((box) => box?.y),
    )
    .toBeGreaterThan(550);
  await expectEndAt(onlooker, getNote(onlooker, 'Bench'));

  const end = await getPointOfLine(page, 1);
  await bench.click();
  await page.keyboard.press('Delete');
  await expect(getNote(onlooker, 'Bench')).toHaveCount(0);
  await expect.poll(async () => Math.abs((await getPointOfLine(onlooker, 1)).y - end.y)).toBeLessThan(1);

  await page.keyboard.press('Control+z');
  await drag(page, bench, { x: 900, y: 300 });
  await expectEndAt(page, bench);
});

test('a line is above what it crosses, also while its far end is out of the page', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const [startId, , endId] = [15, 30, 400].map((y) => addNote(scene, `At ${y}`, 4, y));
  const ends = { start: { elementId: startId }, end: { elementId: endId } };
  const location = { parentId: boardId, section: 'CANVAS', position: { x: 4, y: 4, score: 2 } } as const;
  seed.add('LINE', boardId, { location, content: ends });
  await visitBoard(page, scene);

  await expect(getPath(page)).toHaveCount(1);
  const { x, y, width, height } = await getBox(getNote(page, 'At 30'));
  await page.mouse.click(x + width / 2, y + height / 2);
  await expect(page.locator('.Line')).toHaveClass(/selected/);
  await expect(page.getByRole('textbox', { name: 'Line: At 15' })).toBeFocused();
});

test('a dragged line takes the notes that it joins along on the board, but not into the trash', async ({
  page,
  scene,
}) => {
  const benchId = addNote(scene, 'Bench', 60, 14);
  const [treeId] = scene.stores.elements.getChildren(scene.boardId).map(({ _id }) => _id);
  const content = { start: { elementId: treeId }, end: { elementId: benchId } };
  scene.seed.add('LINE', scene.boardId, { location: onCanvas(scene.boardId, 40, 10), content });
  await visitBoard(page, scene);
  const bench = getNote(page, 'Bench');
  const before = await getBox(bench);
  const middle = await getPointOfLine(page, 0.5);

  await drag(page, middle, { x: middle.x, y: middle.y + 200 });
  await expect.poll(async () => (await getBox(bench)).y).toBeCloseTo(before.y + 200, -1);

  await drag(page, await getPointOfLine(page, 0.5), page.locator('.TrashTool'));
  await expect(getPath(page)).toHaveCount(0);
  await expect(page.locator('.CanvasElement .Card')).toHaveCount(2);
});

test('a note or a file dropped on a line goes into the column that the line crosses', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  seed.add('COLUMN', boardId, { location: onCanvas(boardId, 60, 20) });
  const content = { start: { x: 0, y: 0 }, end: { x: 60, y: 0 } };
  seed.add('LINE', boardId, { location: onCanvas(boardId, 50, 26), content });
  await visitBoard(page, scene);
  const { x, y } = await getPointOfLine(page, 0.5);
  await drag(page, getNote(page, 'One tree'), { x, y });
  await expect(page.locator('.Column .Card')).toHaveCount(1);
  const plan = { name: 'plan.txt', type: 'text/plain', data: 'Plant in May' };
  for (const steps of [['dragenter'], ['dragover', 'drop']]) await dragFiles(page, [plan], x, y, steps);
  await expect(page.locator('.Column .File')).toHaveCount(1);
});

test('a line between two cards of a column is hidden while the column is collapsed', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const columnId = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 60, 10) });
  const [start, end] = [0, 1].map((index) => ({
    elementId: seed.add('CARD', columnId, { location: inList(columnId, index) }),
  }));
  seed.add('LINE', boardId, { location: onCanvas(boardId, 60, 10), content: { start, end } });
  await visitBoard(page, scene);
  await expect(getPath(page)).toHaveCSS('visibility', 'visible');
  await page.getByRole('button', { name: 'Collapse column' }).click();
  await expect(getPath(page)).toHaveCSS('visibility', 'hidden');
});

test('on a zoomed board an end is attached, and the service keeps the new position', async ({
  page,
  browser,
  scene,
}) => {
  test.slow();
  const content = { start: { x: 0, y: 10 }, end: { x: 20, y: 0 } };
  scene.seed.add('LINE', scene.boardId, { location: onCanvas(scene.boardId, 60, 40), content });
  await visitBoard(page, scene);
  const note = getNote(page, 'One tree');
  const start = await getPointOfLine(page, 0);

  await page.keyboard.press('Control+-');
  await expect.poll(() => getPointOfLine(page, 0)).not.toEqual(start);
  await note.hover();
  const middle = await getPointOfLine(page, 0.5);
  await page.mouse.click(middle.x, middle.y);
  await drag(page, page.locator('.EdgeDragHandle.end'), note);
  await expectEndAt(page, note);

  const visitor = await visitBoard(await browser.newPage(), scene);
  await expectEndAt(visitor, getNote(visitor, 'One tree'));
  expect(await getPointOfLine(visitor, 0)).toEqual({ x: expect.closeTo(start.x, 0), y: expect.closeTo(start.y, 0) });
});

test('an end let go over the toolbar goes back, and a double click on the label straightens the line', async ({
  page,
  scene,
}) => {
  const shape = { start: { x: 0, y: 0 }, end: { x: 40, y: 0 }, control: { x: 0, y: 12 } };
  const content = { ...shape, lineLabel: 'feeds', lineLabelEnabled: true };
  scene.seed.add('LINE', scene.boardId, { location: onCanvas(scene.boardId, 30, 40), content });
  await visitBoard(page, scene);
  const label = page.locator('.LineLabel');
  const start = await getPointOfLine(page, 0);
  const getBend = async () => Math.abs((await getPointOfLine(page, 0.5)).y - start.y);
  expect(await getBend()).toBeGreaterThan(20);

  await label.click();
  await startDrag(page, page.locator('.EdgeDragHandle.start'));
  await moveDrag(page, page.locator('#toolbar'));
  await page.mouse.up();
  expect(await getPointOfLine(page, 0)).toEqual(start);

  await label.dblclick();
  await expect.poll(getBend).toBeLessThan(1);
  await expect(label.locator('[contenteditable="true"]')).toHaveCount(0);
});

for (const place of ['on its board', 'in a tab that never opened its board']) {
  test(`a column pasted ${place} brings the line to its card along`, async ({ page, scene }) => {
    const { seed, boardId, owner } = scene;
    const columnId = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 60, 10), content: { title: 'Beds' } });
    const cardId = addNote(scene, 'Ferns', 0, 0);
    seed.change(cardId, { location: inList(columnId, 0) });
    const content = { start: { x: 0, y: 0 }, end: { elementId: cardId } };
    const lineId = seed.add('LINE', boardId, { location: onCanvas(boardId, 10, 30), content });
    await visitBoard(page, scene);
    for (const key of ['a', 'c']) await page.keyboard.press(`ControlOrMeta+${key}`);

    const isThere = place === 'on its board';
    const targetId = isThere ? boardId : owner.homeId;
    const target = isThere ? page : await page.context().newPage();
    if (!isThere) {
      await storeToken(target, owner.token);
      await target.goto(`/${targetId}`);
      await expect(target.locator('.CanvasElement')).toHaveCount(1);
    }
    await target.keyboard.press('ControlOrMeta+v');
    await expect(getNote(target, 'Ferns')).toHaveCount(isThere ? 2 : 1);

    const { elements } = scene.stores;
    const copy = elements
      .getChildren(targetId)
      .find(({ _id, elementType }) => elementType === 'LINE' && _id !== lineId);
    const joined = elements.get(copy?.content?.end?.elementId ?? '');
    expect(joined?.content).toEqual(elements.get(cardId)?.content);
    expect(joined?._id).not.toBe(cardId);
  });
}

test('far out, a double click on a board opens it, where the handle for lines would cover it', async ({
  page,
  scene,
}) => {
  const { seed, boardId } = scene;
  seed.add('BOARD', boardId, { location: onCanvas(boardId, 60, 14), content: { title: 'Pond' } });
  addNote(scene, 'Far off', 60, 400);
  await visitBoard(page, scene);
  await page.keyboard.press('z');
  await waitForZoom(page);

  const tile = page.locator('.Board .icon-container');
  await tile.click();
  await expect(page.locator('.Board.selected')).toBeVisible();
  await tile.dblclick();
  await expect(page.locator('.CurrentBoardHeaderTitle')).toHaveText('Pond');
});

test('far out, a line can be led to a note that is only sketched', async ({ page, scene }) => {
  const { seed, boardId, stores } = scene;
  const ids = range(201).map((index) =>
    addNote(scene, `N${index}`, (index % 20) * 40, 40 + Math.floor(index / 20) * 20),
  );
  const content = { start: { x: 0, y: 0 }, end: { x: 200, y: 0 } };
  const lineId = seed.add('LINE', boardId, { location: onCanvas(boardId, 60, 4), content });
  await visitBoard(page, scene);
  await page.keyboard.press('z');
  await waitForZoom(page);
  await expect(page.locator('.Card')).toHaveCount(0);

  const { x, y, height } = await getBox(page.locator('.NoteSketches > g'));
  const grip = await getPointOfLine(page, 0.3);
  await page.mouse.click(grip.x, grip.y);
  await drag(page, page.locator('.EdgeDragHandle.end'), { x: x + 20, y: y + height - 3 });
  await expect.poll(() => stores.elements.get(lineId)?.content?.end?.elementId).toBe(ids.at(-1));
});

test('a line ends free where a note was cut', async ({ page, scene }) => {
  addNote(scene, 'Bench', 60, 30);
  await visitBoard(page, scene);
  const { x, y } = await getBox(getNote(page, 'Bench'));
  await getNote(page, 'Bench').click();
  await page.keyboard.press('ControlOrMeta+x');
  await expect(getNote(page, 'Bench')).toHaveCount(0);

  await getNote(page, 'One tree').click();
  const end = { x: x + 50, y: y + 10 };
  await drag(page, page.locator('.QuickLineHandle'), end);
  await expect
    .poll(() => getPointOfLine(page, 1))
    .toEqual({ x: expect.closeTo(end.x, -1), y: expect.closeTo(end.y, -1) });
});

test('on a board at half its size, a low note is resized by its grip beside the handle for lines', async ({
  page,
  scene,
}) => {
  addNote(scene, 'Far off', 60, 190);
  await visitBoard(page, scene);
  await page.keyboard.press('z');
  await waitForZoom(page);

  const note = getNote(page, 'One tree');
  const { x, y, width } = await getBox(note);
  await note.click();
  await expect(page.locator('.QuickLineHandle')).toBeVisible();
  await drag(page, note.locator('.ElementResizeHandle'), { x: x + 2 * width, y });
  expect((await getBox(note)).width).toBeGreaterThan(1.5 * width);
});

test('on a board at half its size, the handle for lines of a card in a column leaves a to-do beside that free', async ({
  page,
  scene,
}) => {
  const { seed, boardId } = scene;
  const column = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 4, 20) });
  seed.add('CARD', column, { location: inList(column) });
  const list = seed.add('TASK_LIST', boardId, { location: onCanvas(boardId, 39, 23) });
  seed.add('TASK', list, { location: inList(list) });
  addNote(scene, 'Far off', 60, 190);
  await visitBoard(page, scene);
  await page.keyboard.press('z');
  await waitForZoom(page);

  await page.locator('.Column .Card').click();
  await expect(page.locator('.QuickLineHandle')).toBeVisible();
  await page.getByRole('checkbox').click();
  await expect(page.getByRole('checkbox')).toBeChecked();
});

test('a double click on the right edge of a note opens it, though its handles come up there', async ({
  page,
  scene,
}) => {
  await visitBoard(page, scene);
  await holdTimers(page, DOUBLE_CLICK_MS);
  const { x, y, width, height } = await getBox(getNote(page, 'One tree'));
  await page.mouse.click(x + width - 4, y + height / 2);
  await expect(page.locator('.QuickLineHandle')).toBeVisible();
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  await expect(getNote(page, 'One tree').locator('[contenteditable="true"]')).toBeFocused();
  await expect(getPath(page)).toHaveCount(0);

  const corner = { x: x + width - 3, y: y + height - 3 };
  await page.mouse.click(1000, 700);
  await page.mouse.click(corner.x, corner.y);
  await page.mouse.down();
  await page.mouse.move(corner.x + 60, corner.y + 60, { steps: 4 });
  await page.mouse.up();
  const grown = await getBox(getNote(page, 'One tree'));
  expect([grown.x, grown.width > width], 'a drag that begins at once is the handle’s').toEqual([x, true]);
});

test('an arrow to a board stops beside the name below its picture', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const tile = { location: onCanvas(boardId, 70, 20), content: { title: 'Roof and gutters' } };
  const end = { elementId: seed.add('BOARD', boardId, tile) };
  const content = { start: { x: 0, y: 0 }, end };
  seed.add('LINE', boardId, { location: onCanvas(boardId, 100, 46), content });
  await visitBoard(page, scene);

  const name = await getBox(page.locator('.Board').getByText('Roof and gutters'));
  await expect.poll(async () => (await getPointOfLine(page, 1)).x).toBeGreaterThan(name.x + name.width);
});

test('the page for exports shows a line at the card in a column that it joins', async ({ page, scene }) => {
  const { seed, boardId, owner } = scene;
  const columnId = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 40, 4) });
  const tableContent = { data: Array.from({ length: 12 }, () => [{ value: 'Bed' }]), colWidthsGU: [20] };
  seed.add('TABLE', columnId, { location: inList(columnId, 1), content: { tableContent } });
  const end = { elementId: seed.add('CARD', columnId, { location: inList(columnId, 2) }) };
  seed.add('LINE', boardId, { location: onCanvas(boardId, 90, 10), content: { start: { x: 0, y: 0 }, end } });
  await storeToken(page, owner.token);
  await page.goto(`${scene.origin}/preview/${boardId}`);
  await expectEndAt(page, page.locator('.Column .Card'));
});

test('a colour that is tried out shows on what is selected, and on no line beside it', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const content = { start: { x: 0, y: 0 }, end: { x: 20, y: 0 } };
  seed.add('LINE', boardId, { location: onCanvas(boardId, 50, 30), content });
  seed.add('DOCUMENT', boardId, { location: onCanvas(boardId, 50, 4), content: { displayMode: 'ICON_VIEW' } });
  seed.add('COMMENT_THREAD', boardId, { location: onCanvas(boardId, 70, 10), content: { collapsed: true } });
  await visitBoard(page, scene);

  await page.locator('.Document .icon-container').click();
  await page.locator('.CommentThreadCollapsed').click({ modifiers: ['Shift'] });
  await getButton(page, 'Color').click();
  await getButton(page, 'Custom color...').click();
  await page.getByRole('textbox', { name: 'Color value' }).fill('lime');
  const lime = 'rgb(0, 255, 0)';
  await expect(page.locator('.ColorToolIcon')).toHaveCSS('background-color', lime);
  await expect(getPath(page)).not.toHaveCSS('stroke', lime);
  await expect(page.locator('.Document .PaperIcon > polygon').first()).toHaveCSS('fill', lime);
  await expect(page.locator('.CommentThreadCollapsed > .Icon')).toHaveCSS('color', lime);
});
