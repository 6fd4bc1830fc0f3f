import { devices, expect, type Locator, type Page } from '@playwright/test';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { drag, startDrag } from './dragging.ts';
import { openInbox } from './inboxJourney.ts';
import { getBox, holdCode, typeKeys } from './pageSteps.ts';
import { getNote, test, visitBoard } from './scene.ts';

const getRows = (page: Page) => page.locator('[data-element-id] .TableRow');
const getCell = (page: Page, row: number, col: number) => getRows(page).nth(row).getByRole('cell').nth(col);

const readCells = (page: Page) =>
  getRows(page).evaluateAll((rows) => rows.map((row) => [...row.children].map((cell) => cell.textContent).join('|')));

const expectCells = (page: Page, rows: string[]) => expect.poll(() => readCells(page)).toEqual(rows);

async function pointAt(target: Locator) {
  const box = await target.boundingBox();
  if (!box) throw new Error(`Not on screen: ${target}`);
  await target.page().mouse.move(box.x + box.width / 2, box.y + box.height / 2);
}

async function press(from: Locator, to = from) {
  await pointAt(from);
  await from.page().mouse.down();
  await pointAt(to);
  await from.page().mouse.up();
}

/** Types the texts, with Tab between them. */
async function typeCells(page: Page, ...texts: string[]) {
  for (const [index, text] of texts.entries()) {
    if (index > 0) await page.keyboard.press('Tab');
    await page.keyboard.type(text);
  }
}

test('a new table is filled by keyboard and mouse, and an onlooker sees its results', async ({
  page,
  browser,
  scene,
}) => {
  await visitBoard(page, scene);
  await drag(page, page.locator('#element-tool-table'), { x: 600, y: 200 });
  await expect(page.getByRole('textbox', { name: 'Cell A1' })).toBeFocused();

  await typeCells(page, 'Plant', 'Price', 'Two', 'Fig', '$12.5', '=');
  await press(getCell(page, 1, 1));
  await typeCells(page, '*2', 'Vine', '$4\n', '=s');
  await page.keyboard.press('Enter');
  await press(page.locator('.row-header').first());
  await press(getCell(page, 1, 1), getCell(page, 2, 1));
  await expect(page.locator('.CellEditor')).toHaveText('=SUM(B2:B3');
  await page.keyboard.press('Enter');

  await press(getCell(page, 1, 2));
  await press(page.locator('.fill-handle'), getCell(page, 2, 2));
  const filled = ['Plant|Price|Two', 'Fig|$12.50|$25.00', 'Vine|$4.00|$8.00', '|$16.50|'];
  await expectCells(page, filled);

  await press(getCell(page, 1, 1));
  await page.keyboard.type('99');
  await page.keyboard.press('Escape');
  await page.keyboard.press('Alt+ArrowDown');
  await page.keyboard.type('$1');
  await press(getNote(page, 'One tree'));
  const onlooker = await visitBoard(await browser.newPage(), scene);
  await expectCells(onlooker, [filled[0], filled[1], '|$1.00|', filled[2], '|$17.50|']);

  await page.keyboard.press('Control+z');
  await page.keyboard.press('Control+z');
  await expectCells(onlooker, filled);
});

test('cells are copied, typed, moved and deleted', async ({ page, scene }) => {
  const data = ['a 1', 'b 2', 'c =B1+B2'].map((row) => row.split(' ').map((value) => ({ value })));
  const content = { tableContent: { data, colWidthsGU: [12, 12] }, width: 24 };
  scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 50, 10), content });
  await visitBoard(page, scene);

  await press(getCell(page, 0, 1));
  await expect(page.locator('.GridSurface')).toBeVisible();
  await press(getCell(page, 0, 1));
  await page.keyboard.press('Shift+ArrowDown');
  await page.getByRole('button', { name: 'Cell type' }).click();
  await page.getByRole('button', { name: 'Percentage' }).click();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Control+c');
  await press(getCell(page, 2, 0));
  await page.keyboard.press('Control+v');
  await expectCells(page, ['a|100%', 'b|200%', '100%|300%', '200%|']);

  const getHeader = (index: number) => page.locator('.row-header').nth(index);
  await press(getHeader(0));
  await press(getHeader(0), getHeader(3));
  await expectCells(page, ['b|200%', '100%|300%', '200%|', 'a|100%']);

  await getHeader(3).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Delete row' }).click();
  await expect(page.getByRole('img', { name: 'The formula refers to a cell that was deleted' })).toBeVisible();
  await page.keyboard.press('Control+z');
  await expectCells(page, ['b|200%', '100%|300%', '200%|', 'a|100%']);

  await press(getCell(page, 3, 0));
  await page.keyboard.type('Planted before the house was built');
  const { width } = await getBox(getCell(page, 3, 0));
  await page.locator('.ColumnResizeHandle').first().dblclick();
  const readWidth = async () => (await getBox(getCell(page, 3, 0))).width;
  await expect.poll(readWidth, 'the column fits what is being written').toBeGreaterThan(width + 50);

  await page.getByRole('button', { name: 'Text style' }).click();
  const bold = getCell(page, 3, 0).locator('strong');
  const boldTool = page.getByRole('button', { name: 'Bold' });
  await boldTool.click();
  await expect(bold).toHaveCount(1);
  await page.keyboard.press('Control+z');
  await expectCells(page, ['b|200%', '100%|300%', '200%|', 'Planted before the house was built|100%']);
  await expect(bold, 'undo takes back the style alone').toHaveCount(0);
  await page.keyboard.press('F2');
  await boldTool.press('Enter');
  await typeKeys(page, ' here{Enter}');
  await expect(bold, 'the writing goes on').toHaveText('Planted before the house was built here');
  await typeKeys(page, '{ArrowUp}{F2}{Control+Home}');
  await boldTool.click();
  await typeKeys(page, 'Oaks {Enter}');
  const written = 'Oaks Planted before the house was built here';
  await expect(getCell(page, 3, 0), 'at the caret').toHaveText(written);
  await typeKeys(page, '{ArrowUp}{F2}');
  await boldTool.click();
  await typeKeys(page, '{Control+c}{ArrowUp}{Control+v}');
  await expect(getCell(page, 2, 0), 'the cell is copied').toHaveText(written);
  await page.keyboard.press('F2');
  await boldTool.click();
  await press(getCell(page, 2, 0), getCell(page, 3, 0));
  await expect(page.locator('.row-header.touched'), 'a drag from the cell selects others, too').toHaveText(['3', '4']);

  await press(getCell(page, 1, 0));
  await page.keyboard.type('7');
  await page.getByRole('button', { name: 'Cell type' }).click();
  await page.getByRole('button', { name: 'Number' }).click();
  await page.getByLabel('Decimals').click();
  await page.keyboard.type('1');
  await expect(getCell(page, 1, 0)).toHaveText('7.0');
  await expect(page.getByLabel('Decimals'), 'the next digit is for them, too').toBeFocused();
});

test('the click or Return after a style or an undo in a formula or a date is for the next cell', async ({
  page,
  scene,
}) => {
  const data = ['2', '3', null, null, null, null].map((value) => [{ value: value && '=B1*B2' }, { value }]);
  const content = { tableContent: { data, colWidthsGU: [12, 12] }, width: 24 };
  scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 50, 10), content });
  await visitBoard(page, scene);
  await press(getCell(page, 0, 0));
  await expect(page.locator('.GridSurface')).toBeVisible();
  async function typeAndStyle(text: string) {
    await page.keyboard.type(text);
    const colorTool = page.getByRole('button', { name: 'Cell color' });
    await colorTool.click();
    await page.getByRole('button', { name: 'Peach' }).click();
    await colorTool.click();
  }

  await press(getCell(page, 0, 0));
  await typeKeys(page, '7{Control+z}');
  await press(getCell(page, 1, 0));
  await typeAndStyle('=B1+B2');
  await press(getCell(page, 2, 0));
  await typeAndStyle('12/24/2027');
  await press(getCell(page, 3, 0));
  await typeAndStyle('=B2-B1');
  await page.keyboard.press('Enter');
  await typeAndStyle('=B2/B1');
  await typeKeys(page, '{ArrowDown}Eve{Enter}');
  await expectCells(page, ['6|2', '5|3', '12/24/2027|', '1|', '1.5|', 'Eve|']);
});

test('cells are selected on their checkboxes and error marks too, and only a click ticks a box', async ({
  page,
  scene,
}) => {
  const box = { value: 'false', type: { name: 'CHECKBOX' } } as const;
  const content = { tableContent: { data: Array(4).fill([{ value: '=1/0' }, box]), colWidthsGU: [12, 12] }, width: 24 };
  scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 50, 10), content });
  await visitBoard(page, scene);
  const getBox = (row: number) => getCell(page, row, 1).getByRole('checkbox');
  const expectRows = (rows: string[]) => expect(page.locator('.row-header.touched')).toHaveText(rows);

  await press(getCell(page, 3, 0));
  await expect(page.locator('.GridSurface')).toBeVisible();
  await press(getCell(page, 3, 0));
  await getBox(0).click();
  await expectRows(['1']);
  await getBox(1).click({ modifiers: ['Shift'] });
  await expectRows(['1', '2']);
  await press(getBox(1), getBox(3));
  await expectRows(['2', '3', '4']);
  await getBox(2).click({ button: 'right' });
  await expect(page.getByRole('menuitem', { name: 'Delete rows' })).toBeVisible();
  await page.keyboard.press('Escape');
  await getCell(page, 1, 0).getByRole('img').dblclick();
  await expect(page.locator('.CellEditor')).toHaveText('=1/0');
  await expect(page.locator('.TableRow').getByRole('checkbox', { checked: true })).toHaveCount(1);
});

test('a list that is typed past the last row or cell goes on in new ones', async ({ page, scene }) => {
  const content = { tableContent: { data: [[{ value: null }, { value: null }]], colWidthsGU: [12, 12] }, width: 24 };
  scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 50, 10), content });
  await visitBoard(page, scene);

  await press(getCell(page, 0, 0));
  await expect(page.locator('.GridSurface')).toBeVisible();
  await press(getCell(page, 0, 0));
  await typeCells(page, 'Fig\nVine', '2\nFern\n');
  const getField = (name: string) => page.getByRole('textbox', { name });
  await expectCells(page, ['Fig|', 'Vine|2', 'Fern|']);
  await expect(getField('New cell A4')).toBeFocused();
  await typeKeys(page, '{Escape}x{Enter}');
  await expect(getField('Cell A1'), 'no cell takes what is typed after Escape').toBeFocused();
  await press(getCell(page, 2, 0));
  await page.keyboard.type('Fern\n');
  await expectCells(page, ['Fig|', 'Vine|2', 'Fern|']);
  await typeKeys(page, '{Delete}{ArrowUp}');
  await page.keyboard.type('Moss\n');
  await expectCells(page, ['Fig|', 'Vine|2', 'Moss|']);

  await press(getCell(page, 0, 1));
  await page.keyboard.press('Control+c');
  await press(getCell(page, 2, 0));
  await page.keyboard.type('Moss\n');
  await page.keyboard.press('Control+v');
  await expectCells(page, ['Fig|', 'Vine|2', 'Moss|', '|']);

  await page.getByRole('button', { name: 'Cell color' }).click();
  await page.getByRole('button', { name: 'Peach' }).click();
  await typeCells(page, 'Ivy', '3', '4\n');
  await expectCells(page, ['Fig||', 'Vine|2|', 'Moss||', 'Ivy|3|4']);

  await page.keyboard.press('ArrowUp');
  await expect(getField('Cell A4: Ivy')).toBeFocused();
  await typeKeys(page, 'Fern{Enter}{Control+Home}');
  await expect(getField('Cell A1: Fig'), 'the next key writes over no other cell').toBeFocused();
  await typeKeys(page, '{Control+End}5{Enter}{Control+a}{Delete}');
  await expectCells(page, Array(4).fill('||'));
});

test('a table that was clicked in its last cell gets smaller by its corner, and the next key writes over nothing', async ({
  page,
  scene,
}) => {
  const data = ['a', 'b', null, null].map((value) => [{ value }, { value }, { value: null }]);
  const content = { tableContent: { data, colWidthsGU: [12, 12, 12] }, width: 36 };
  scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 50, 10), content });
  await visitBoard(page, scene);

  await press(getCell(page, 3, 2));
  const { x, y } = await getBox(page.locator('.ElementResizeHandle'));
  await drag(page, { x: x + 8, y: y + 8 }, { x: x - 110, y: y - 60 });
  await expectCells(page, ['a|a', 'b|b']);
  await typeKeys(page, 'x{Enter}');
  await expect(page.getByRole('textbox', { name: 'Cell B2: b' })).toBeFocused();
  await expectCells(page, ['a|a', 'b|b']);
});

test('rows of a long table that are out of view follow an edit by the time they are seen', async ({ page, scene }) => {
  const data = Array.from({ length: 120 }, (_, row) => [
    { value: '1' },
    { value: row ? `=B${row}+A${row + 1}` : '=A1' },
  ]);
  const content = { tableContent: { data, colWidthsGU: [12, 12] }, width: 24 };
  scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 0, 10), content });
  await visitBoard(page, scene);

  await press(getCell(page, 0, 0));
  await expect(page.locator('.GridSurface')).toBeVisible();
  await press(getCell(page, 0, 0));
  await page.keyboard.type('101\n');
  await expect(getCell(page, 1, 1)).toHaveText('102');
  await page.keyboard.press('Control+End');
  await expect(getCell(page, 119, 1)).toHaveText('220');
  const rowNumbers = page.locator('.row-header');
  await expect(rowNumbers.last()).toHaveText('120');
  await page.keyboard.press('Home');
  await expect(rowNumbers.last(), 'the canvas makes room for them').toBeInViewport({ ratio: 1 });
  await expect(rowNumbers.first(), 'rows far away have none').not.toHaveText('1');

  await page.keyboard.press('Control+Home');
  await page.keyboard.type('1\n');
  for (const held of [rowNumbers.first(), page.locator('.fill-handle')]) {
    await page.keyboard.press('Control+Home');
    await expect(rowNumbers.first()).toHaveText('1');
    await pointAt(held);
    const { x } = await getBox(held);
    await page.mouse.down();
    await page.mouse.move(x, 895, { steps: 3 });
    await expect(getCell(page, 60, 0), 'the board scrolls along').toBeInViewport();
    await page.mouse.up();
  }
  await page.locator('#canvas-viewport').click({ position: { x: 1000, y: 600 } });
  await expect(getCell(page, 119, 1)).toHaveText('120');
});

test('what is typed before the code of a table or a to-do list has arrived is kept', async ({ page, scene }) => {
  await visitBoard(page, scene);

  async function typeAhead(menuEntry: string, x: number, keys: string) {
    const letArrive = await holdCode(page, /assets\/(Table|TaskList)Container/);
    await page.mouse.click(x, 400, { button: 'right' });
    await page.getByRole('menuitem', { name: menuEntry }).click();
    await expect(page.locator('.TypingCatcher')).toBeFocused();
    await typeKeys(page, keys);
    return letArrive;
  }

  // The list comes first: the code of a table brings that of a list along.
  const releaseList = await typeAhead('New to-do list', 900, 'Bricks\nGate');
  await press(getNote(page, 'One tree'));
  releaseList();
  await expect(page.locator('.CanvasElement .Task')).toHaveText(['Bricks', 'Gate']);

  const releaseTable = await typeAhead('New table', 300, 'Oak{ArrowDown}{ArrowUp}Fig{Tab}$3\n{Tab}=B1*');
  releaseTable();
  await expect(page.locator('.CellEditor')).toHaveText('=B1*');
  await page.keyboard.type('2\nVine\n');
  await expectCells(page, ['Fig|$3.00|', '|$6.00|', 'Vine||', '||']);
});

test('a title is one line, and the keys lead from it to the cells and back', async ({ page, scene }) => {
  const { seed, stores, boardId } = scene;
  const content = { title: 'Plan', showTitle: true };
  const id = seed.add('TABLE', boardId, { location: onCanvas(boardId, 40, 10), content });
  await visitBoard(page, scene);
  const title = page.locator('.TableTitle');
  const expectStored = (fields: Record<string, unknown>) =>
    expect.poll(() => stores.elements.get(id)?.content).toMatchObject(fields);

  await title.click();
  await title.click();
  await expect(title.locator('[contenteditable=true]')).toBeFocused();
  await page.evaluate(() => {
    // The text is pasted before the editor has heard of the key that moved the caret, as on a busy machine.
    window.getSelection()?.modify('move', 'forward', 'lineboundary');
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', ' for\r\nthe\ngarden\n');
    document.activeElement?.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
  });
  await page.keyboard.press('Enter');
  await expectStored({ title: 'Plan for the garden' });
  await expect(page.locator('.Table.selected')).toHaveCount(0);

  await press(getCell(page, 0, 0));
  await press(getCell(page, 0, 0));
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('ControlOrMeta+a');
  for (const _press of ['empty', 'hide']) await page.keyboard.press('Backspace');
  await expectStored({ showTitle: false });
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.type('Trees');
  await page.keyboard.press('ControlOrMeta+Enter');
  await expectStored({ title: 'Trees', showTitle: true });
  await expect(page.locator('.Card.editing')).toHaveCount(1);
});

test.describe('on a phone', () => {
  test.use({ userAgent: devices['iPhone 14'].userAgent, viewport: { width: 390, height: 844 }, isMobile: true });
  test.use({ hasTouch: true });

  test('a finger selects cells, fills them and gives them a type', async ({ page, scene }) => {
    const data = ['7', '8', '9'].map((value) => [{ value }, { value: null }]);
    const content = { tableContent: { data, colWidthsGU: [14, 14] }, width: 28 };
    scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 4, 16), content });
    await visitBoard(page, scene);
    const browser = await page.context().newCDPSession(page);

    async function touch(from: Locator, to?: Locator) {
      for (const [type, place] of [['touchStart', from] as const, ...(to ? [['touchMove', to] as const] : [])]) {
        const box = await place.boundingBox();
        if (!box) throw new Error(`Not on screen: ${place}`);
        const point = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
        await browser.send('Input.dispatchTouchEvent', { type, touchPoints: [point] });
      }
      if (!to) await expect(page.getByRole('menu')).toBeVisible();
      await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    }

    async function tapCell(row: number, col: number) {
      const { x, y } = await getBox(getCell(page, row, col));
      await page.touchscreen.tap(x + 20, y + 10);
    }

    await getCell(page, 0, 0).tap();
    await expect(page.locator('.GridSurface')).toBeVisible();
    // The first tap edits the table, the second selects a cell. Twice on one spot would open that cell.
    for (const y of [60, 20]) {
      await page.locator('.GridSurface').tap({ position: { x: 20, y } });
      await expect(page.locator('.current-cell')).toBeVisible();
    }
    await touch(getCell(page, 0, 1), getCell(page, 1, 1));
    await expect(page.locator('.selected-range:not(.tinted)')).toBeVisible();
    await touch(page.locator('.fill-handle'), getCell(page, 1, 0));
    await touch(getCell(page, 0, 0));
    await page.getByRole('menuitem', { name: 'Fill down' }).tap();
    await expectCells(page, ['7|', '7|', '9|']);

    await page.getByRole('button', { name: 'Cell type' }).tap();
    await page.getByRole('button', { name: 'Percentage' }).tap();
    await expectCells(page, ['700%|', '700%|', '9|']);

    await page.goBack();
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await tapCell(0, 1);
    await page.keyboard.type('=SUM(A2:');
    await tapCell(2, 0);
    await expect(page.locator('.CellEditor')).toHaveText('=SUM(A2:A3');
    await tapCell(0, 0);
    await touch(page.locator('.fill-handle'), getCell(page, 1, 0));
    await expect(page.locator('.CellEditor')).toHaveText('=SUM(A1:A2');
  });
});

test.describe('on a tablet', () => {
  test.use({ userAgent: devices['iPad Pro 11'].userAgent, viewport: { width: 1100, height: 800 }, isMobile: true });
  test.use({ hasTouch: true });

  test("a finger drags a column's edge to another width, and selects a column by its letter", async ({
    page,
    scene,
  }) => {
    const content = { tableContent: { data: [[{ value: 'Oak' }, { value: '3' }]], colWidthsGU: [12, 12] }, width: 24 };
    scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 4, 20), content });
    await visitBoard(page, scene);
    await getCell(page, 0, 0).tap();
    await page.locator('.GridSurface').tap({ position: { x: 20, y: 10 } });

    const { x, width } = await getBox(getCell(page, 0, 0));
    const browser = await page.context().newCDPSession(page);
    const edge = await getBox(page.locator('.ColumnResizeHandle').first());
    for (const [type, distance] of [['touchStart', 0] as const, ['touchMove', 60] as const]) {
      const touchPoints = [{ x: x + width + distance, y: edge.y + edge.height / 2 }];
      await browser.send('Input.dispatchTouchEvent', { type, touchPoints });
    }
    await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await expect.poll(async () => (await getBox(getCell(page, 0, 0))).width).toBeGreaterThan(width + 50);

    const letter = await getBox(page.locator('.col-header').first());
    await page.touchscreen.tap(letter.x + letter.width / 2, letter.y + letter.height / 2);
    await expect(page.locator('.col-header.selected')).toHaveText('A');
  });
});

test('in a column a wide table scrolls beside its row numbers, and breaks no date', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const column = seed.add('COLUMN', boardId, { location: onCanvas(boardId, 50, 10) });
  const date = { value: '2026-12-24', type: { name: 'DATE_TIME', dateFormat: 'MEDIUM' } as const };
  seed.add('TABLE', column, {
    location: { parentId: column, section: 'INBOX', position: { score: 0 } },
    content: { tableContent: { data: [[{ value: 'Oak' }, date, date, date, date]], colWidthsGU: [8, 8, 8, 8, 8] } },
  });
  await visitBoard(page, scene);

  const countLines = (cell: Element) => {
    const text = document.createRange();
    text.selectNodeContents(cell);
    return text.getClientRects().length;
  };
  expect(await getCell(page, 0, 1).evaluate(countLines)).toBe(1);

  await press(getCell(page, 0, 0));
  await expect(page.locator('.GridSurface')).toBeVisible();
  await press(getCell(page, 0, 0));
  await typeKeys(page, '{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}');
  const sheet = await getBox(page.locator('.Table'));
  const getRight = async (locator: Locator) => {
    const { x, width } = await getBox(locator);
    return x + width - sheet.x;
  };
  await expect.poll(() => getRight(getCell(page, 0, 4))).toBeCloseTo(sheet.width, -1);
  expect(Math.abs(await getRight(page.locator('.row-header')))).toBeLessThan(5);

  await page.keyboard.press('Escape');
  const scroller = page.locator('[data-element-id] .TableScroller');
  await expect(scroller).not.toHaveJSProperty('scrollLeft', 0);
  await startDrag(page, page.locator('.column-header'));
  await expect(scroller).toHaveJSProperty('scrollLeft', 0);
});

test('the first table in "Unsorted" has the letters of its columns in reach', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const content = { tableContent: { data: [[{ value: 'Oak' }, { value: '3' }]], colWidthsGU: [12, 12] }, width: 24 };
  seed.add('TABLE', boardId, { location: { parentId: boardId, section: 'INBOX', position: { score: 0 } }, content });
  await visitBoard(page, scene);
  await openInbox(page);

  await getCell(page, 0, 1).click();
  await expect(page.locator('.GridSurface')).toBeVisible();
  await press(getCell(page, 0, 1));
  await page.locator('.col-header', { hasText: 'A' }).click();
  await expect(page.locator('.col-header.selected')).toHaveText('A');
});

test('a table opens although its formulas make words of tens of thousands of letters', async ({ page, scene }) => {
  const data = Array.from({ length: 10 }, () => [{ value: '=REPT("W",32767)' }]);
  const content = { tableContent: { data, colWidthsGU: [12] }, width: 12 };
  scene.seed.add('TABLE', scene.boardId, { location: onCanvas(scene.boardId, 50, 10), content });
  await visitBoard(page, scene);
  await expect(getCell(page, 0, 0)).toBeInViewport();
  await getNote(page, 'One tree').click();
  await expect(getNote(page, 'One tree')).toHaveClass(/selected/);
});
