import { expect, type Page } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { type DragPlace, drag } from './dragging.ts';
import { getBox, getButton, typeKeys } from './pageSteps.ts';
import { addNote, type Scene, test, visitBoard } from './scene.ts';

const getLists = (page: Page) => page.locator('.CanvasElement .TaskList');
const getTask = (page: Page, text: string) => getLists(page).locator('.Task', { hasText: text });

/** Each list as one line of its to-dos, with a dash for each level of depth. */
const readLists = (page: Page) =>
  getLists(page).evaluateAll((lists) =>
    lists
      .map((list) =>
        [...list.querySelectorAll<HTMLElement>('.Task')]
          .map((task) => {
            const depth = Number(task.style.getPropertyValue('--task-depth'));
            return '-'.repeat(depth) + task.querySelector('.ProseMirror')?.textContent;
          })
          .join('|'),
      )
      .sort(),
  );

const expectLists = (page: Page, ...lists: string[]) => expect.poll(() => readLists(page)).toEqual(lists);

function addList({ seed, boardId }: Scene, x: number, texts: string[]) {
  const id = seed.add('TASK_LIST', boardId, { location: onCanvas(boardId, x, 20) });
  for (const [order, text] of texts.entries()) {
    const content = { textContent: convertSimpleStringToTiptapContent(text) };
    seed.add('TASK', id, { location: inList(id, order * 65536), content });
  }
}

test('a list is typed at full speed, given a date and an assignee, and an onlooker sees the same', async ({
  page,
  browser,
  scene,
}) => {
  await visitBoard(page, scene);
  const onlooker = await visitBoard(await browser.newPage(), scene);

  await drag(page, page.locator('#element-tool-task-list'), { x: 600, y: 200 });
  await expect(page.locator('[contenteditable=true]')).toBeFocused();
  await typeKeys(page, 'Bricks\nGate\n{Tab}{Shift+Tab}{Tab}Hinges\nLatch\n\nOak\n{Backspace} bench');
  await expectLists(page, 'Bricks|Gate|-Hinges|-Latch|Oak bench');

  await typeKeys(page, '{Home}{Backspace}, ');
  await expectLists(page, 'Bricks|Gate|-Hinges|-Latch, Oak bench');
  await typeKeys(page, '\nAn {Home}{ArrowLeft}{Backspace}{Backspace}{Home}{ArrowLeft}{Delete} & {Control+.}');
  await expectLists(page, 'Bricks|Gate|-Hinges & Latch|-An Oak bench');
  await expect(getTask(onlooker, 'Hinges').getByRole('checkbox')).toBeChecked();

  await test.step('undo goes back step by step', async () => {
    await typeKeys(page, '{Control+z}');
    await expect(getTask(page, 'Hinges').getByRole('checkbox')).not.toBeChecked();
    await typeKeys(page, '{Control+z}');
    await expectLists(page, 'Bricks|Gate|-HingesLatch|-An Oak bench');
    await typeKeys(page, '{Control+z}');
    await expectLists(onlooker, 'Bricks|Gate|-Hinges|-Latch|-An Oak bench');
  });

  await test.step('the pills', async () => {
    await getTask(page, 'Bricks').click();
    await typeKeys(page, '{Control+Shift+2}');
    const chooser = page.getByRole('dialog', { name: 'Due date' });
    const getLeft = async () => (await chooser.boundingBox())?.x;
    const left = await getLeft();
    await typeKeys(page, '{ArrowRight}{Enter}');
    await expect(getTask(page, 'Bricks').locator('.TaskPill')).toHaveText(['Due tomorrow']);
    expect(await getLeft(), 'the chooser stands still').toBe(left);
    await typeKeys(page, '{Tab}{Tab}{Tab}');
    await expect(chooser, 'what the focus leaves closes').toBeHidden();
    await typeKeys(page, ' today');
    await expect(getTask(onlooker, 'Bricks').locator('.TaskPill')).toHaveText(['Due tomorrow']);
    await typeKeys(page, ' @{Enter}');
    await expect(getTask(onlooker, 'Bricks today').locator('.TaskPill')).toHaveText(['Due tomorrow', /^@\w/]);
  });
});

test('whoever takes back a deletion in a to-do writes on behind the words that return', async ({ page, scene }) => {
  addList(scene, 4, ['Old oak']);
  await visitBoard(page, scene);
  await getTask(page, 'Old oak').click();
  await getTask(page, 'Old oak').click();
  await expect(page.locator('[contenteditable=true]')).toBeFocused();
  await typeKeys(page, '{End}{Control+Backspace}');
  await expectLists(page, 'Old ');
  await typeKeys(page, '{Control+z}');
  await expectLists(page, 'Old oak');
  await typeKeys(page, ' tree');
  await expectLists(page, 'Old oak tree');

  const tick = getTask(page, 'Old oak').getByRole('checkbox');
  await tick.click();
  await typeKeys(page, '{Control+z}');
  await expect(tick, 'the tick goes, and the words stay').not.toBeChecked();
  await expectLists(page, 'Old oak tree');
});

test('to-dos are dragged within, between and out of lists', async ({ page, scene }) => {
  addList(scene, 4, ['Bricks', 'Gate', 'Hinges']);
  addList(scene, 50, ['Oak']);
  await visitBoard(page, scene);

  const dragTask = (text: string, to: DragPlace) => drag(page, getTask(page, text).locator('.TaskDragHandle'), to);
  async function under(text: string, indents: number) {
    const box = await getTask(page, text).locator('.TaskDragHandle').boundingBox();
    if (!box) throw new Error(`No to-do "${text}"`);
    return { x: box.x + box.width * (0.5 + 1.7 * indents), y: box.y + box.height };
  }

  await dragTask('Hinges', await under('Bricks', 1));
  await expectLists(page, 'Bricks|-Hinges|Gate', 'Oak');
  await dragTask('Bricks', await under('Oak', 0));
  await expectLists(page, 'Gate', 'Oak|Bricks|-Hinges');
  await dragTask('Gate', { x: 300, y: 700 });
  await expectLists(page, '', 'Gate', 'Oak|Bricks|-Hinges');
  await expect(page.locator('.TaskList.selected')).toHaveText('');
  await page.keyboard.press('Control+z');
  await expectLists(page, 'Gate', 'Oak|Bricks|-Hinges');

  await drag(page, getTask(page, 'Gate'), await under('Oak', 0));
  await expectLists(page, 'Oak|Gate|Bricks|-Hinges');
  await expectLists(await visitBoard(await page.context().newPage(), scene), 'Oak|Gate|Bricks|-Hinges');
});

test('a question is answered where a card lies close below its list, and a reader is spared the empty to-do', async ({
  page,
  browser,
  scene,
}) => {
  addList(scene, 4, ['Bricks', 'Gate', 'Hinges', '']);
  addNote(scene, 'Close by', 4, 34);
  await visitBoard(page, scene);
  await getLists(page).click({ position: { x: 200, y: 4 } });
  const question = page.locator('.FeatureSuggestions', { hasText: 'Add a title' });
  await question.getByRole('button', { name: 'No' }).click({ timeout: 5000 });
  await expect(question).toBeHidden();
  await expect(getLists(page).locator('.Task')).toHaveCount(4);

  const bricks = getTask(page, 'Bricks').locator('.ProseMirror');
  await bricks.click({ position: { x: (await getBox(bricks)).width - 1, y: 9 } });
  await getLists(page).getByRole('button', { name: 'Delete to-do' }).last().click();
  await expect(getLists(page).locator('.Task')).toHaveCount(3);
  await page.keyboard.press('Control+z');
  await expect(getLists(page).locator('.Task')).toHaveCount(4);

  const reader = await scene.signUp({ givenName: 'Rita' });
  scene.seed.grant(scene.boardId, reader.userId, PERMISSION_VALUES.READ_ONLY);
  const readersPage = await browser.newPage();
  await visitBoard(readersPage, scene, reader.token);
  await expect(getLists(readersPage).locator('.Task')).toHaveText(['Bricks', 'Gate', 'Hinges']);
});

test('a to-do is given a date while a word is marked, a click leads back into it, and its list takes a colour', async ({
  page,
  scene,
}) => {
  addList(scene, 4, ['Order bricks']);
  await visitBoard(page, scene);
  const text = getTask(page, 'Order bricks').locator('.ProseMirror');
  const toolbar = page.locator('#toolbar');

  await text.click();
  await toolbar.getByText('Due date').click();
  const chooser = page.getByRole('dialog', { name: 'Due date' });
  await expect(chooser).toBeVisible();
  await page.keyboard.press('Backspace');
  await expect(chooser).toBeHidden();
  await expectLists(page, 'Order bricks');

  await text.dblclick();
  await expect(page.locator('[contenteditable=true]')).toBeFocused();
  await page.keyboard.press('End');
  await page.keyboard.press('Control+Shift+ArrowLeft');

  await expect(toolbar.getByText('Bold')).toBeVisible();
  await toolbar.getByText('Due date').click();
  await expect(getTask(page, 'Order bricks').locator('.TaskPill').first()).toBeVisible();
  await text.click({ position: { x: 1, y: 8 } });
  await page.keyboard.type('Re-');
  await expectLists(page, 'Re-Order bricks');

  await toolbar.getByText('Color').click();
  await getButton(page, 'Purple').click();
  await expect(getLists(page).locator('.ColorBar')).toHaveCSS('background-color', 'rgb(175, 114, 255)');
});

test('a link in a to-do is changed from a caret in it', async ({ page, scene }) => {
  addList(scene, 4, ['Order bricks']);
  await visitBoard(page, scene);
  await getTask(page, 'Order bricks').locator('.ProseMirror').dblclick();
  await expect(page.locator('[contenteditable=true]')).toBeFocused();
  await typeKeys(page, '{Control+a}');
  for (const keys of ['bricks.example\n{ArrowLeft}', 'tiles.example\n']) {
    await getButton(page, 'Link').click();
    await typeKeys(page, keys);
  }
  await expect(getLists(page).locator('a')).toHaveAttribute('href', /tiles/);
});

test('an "@" that calls nobody stays in the text', async ({ page, scene }) => {
  addList(scene, 50, ['Meet Ola']);
  await visitBoard(page, scene);
  for (const _click of ['select', 'edit']) await getTask(page, 'Meet Ola').click();
  await expect(getLists(page).locator('[contenteditable="true"]')).toBeFocused();

  await page.keyboard.type(' @ 9:00 on the pier, ');
  await expectLists(page, 'Meet Ola @ 9:00 on the pier, ');
  await page.keyboard.type('@sea');
  await expect(page.getByText('Nobody found')).toBeVisible();
  await page.keyboard.press('Escape');
  await expectLists(page, 'Meet Ola @ 9:00 on the pier, @sea');
  await expect(getLists(page).locator('[contenteditable="true"]')).toBeFocused();
  await page.keyboard.type('side @');
  await expect(page.getByRole('combobox', { name: 'Search people' })).toBeFocused();
  await page.keyboard.press('Backspace');
  await expect(getLists(page).locator('[contenteditable="true"]')).toBeFocused();
  await page.keyboard.type('!');
  await expectLists(page, 'Meet Ola @ 9:00 on the pier, @seaside !');
});
