import { expect, type Page } from '@playwright/test';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { drag, reachTool } from './dragging.ts';
import { dropNewNote, getEditor } from './noteJourney.ts';
import { getBox, getButton, holdCode, typeKeys } from './pageSteps.ts';
import { getNote, type Scene, test, visitBoard } from './scene.ts';

const getContent = ({ stores }: Scene, id: string) => stores.elements.get(id)?.content;

function addTable({ seed, boardId }: Scene) {
  const data = Array.from({ length: 3 }, () => [{ value: null }, { value: null }]);
  const content = { tableContent: { data, colWidthsGU: [12, 12] }, width: 24 };
  return seed.add('TABLE', boardId, { location: onCanvas(boardId, 50, 10), content });
}

const getCell = (page: Page, row: number, col: number) => page.locator('.TableRow').nth(row).getByRole('cell').nth(col);

test('the Return that enters a link writes nothing below it, and an old gap there goes', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const empty = seed.add('LINK', boardId, { location: onCanvas(boardId, 50, 4) });
  const caption = { type: 'doc', content: [{ type: 'paragraph' }, { type: 'paragraph' }] };
  const url = 'https://example.com/oak';
  const gapped = seed.add('LINK', boardId, {
    location: onCanvas(boardId, 50, 30),
    content: { url, link: { url, title: 'Oak' }, showCaption: true, caption },
  });
  await visitBoard(page, scene);

  await page.locator('.LinkEditor').click();
  await page.locator('.LinkEditor').click();
  await page.keyboard.type('example.com/elm\n');
  await expect(page.getByRole('link', { name: 'https://example.com/elm' })).toBeVisible();
  const title = page.locator('.Link', { hasText: 'Oak' }).locator('.MediaTitle');
  await title.click();
  await title.click();
  await expect.poll(() => getContent(scene, gapped)).toMatchObject({ showCaption: false });
  expect(getContent(scene, empty)).not.toHaveProperty('showCaption');

  await drag(page, await reachTool(page, 'link'), { x: 1000, y: 700 });
  await expect(page.locator('.Link input')).toBeFocused();
  await page.keyboard.press('ControlOrMeta+z');
  await expect(page.locator('.Link')).toHaveCount(2);

  await drag(page, await reachTool(page, 'link'), { x: 1000, y: 700 });
  await page.keyboard.type('example.com');
  await getButton(page, 'Undo').click();
  await expect(page.locator('.Link'), 'with its address').toHaveCount(2);
});

test('"Undo" in the header takes back a name that is being typed, and only then what was done before', async ({
  page,
  scene,
}) => {
  await visitBoard(page, scene);
  await dropNewNote(page, { x: 300, y: 550 });
  await typeKeys(page, 'Oak{Escape}{Escape}');
  const press = (name: string) => getButton(page, name).click();

  await drag(page, await reachTool(page, 'column'), { x: 900, y: 300 });
  await page.keyboard.type('Birch');
  await press('Undo');
  await expect(page.locator('.Column [contenteditable]')).toHaveText('New Column');
  await press('Undo');
  await expect(page.locator('.Column')).toHaveCount(0);
  await press('Redo');
  await press('Redo');
  await expect(page.locator('.Column')).toContainText('Birch');

  const title = page.locator('.CurrentBoardHeaderTitle');
  await title.getByText('Courtyard garden').click();
  await page.keyboard.press('Backspace');
  await press('Undo');
  await expect(title, 'an emptied one comes back, and that is all').toHaveText('Courtyard garden');
  await expect(page.locator('.Column')).toContainText('Birch');
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type('Orchard');
  await press('Undo');
  await expect(title).toHaveText('Courtyard garden');
  await expect(title.locator('[contenteditable]'), 'which goes on').toBeFocused();
  for (let step = 0; step < 3; step++) await press('Undo');
  await expect(getNote(page, 'Oak')).toHaveCount(0);
  for (let step = 0; step < 4; step++) await press('Redo');
  await expect(getNote(page, 'Oak')).toBeVisible();
  await expect(title).toHaveText('Orchard');
});

test('what is typed after a click on a cell goes into it, and never below the table', async ({ page, scene }) => {
  const id = addTable(scene);
  const letArrive = await holdCode(page, /assets\/TableControls/);
  await visitBoard(page, scene);

  await getCell(page, 1, 0).click();
  await getCell(page, 1, 0).click();
  await typeKeys(page, '12{Tab}13');
  await getCell(page, 2, 1).click();
  await page.keyboard.type('7');
  await getNote(page, 'One tree').click();
  await expect(page.locator('.TableRow')).toHaveText(['', '1213', '7']);

  letArrive();
  await getCell(page, 0, 1).click();
  await typeKeys(page, '5{Enter}');
  await expect(getCell(page, 0, 1)).toHaveText('5');
  await getNote(page, 'One tree').click();
  await typeKeys(page, '{Tab}9');
  await expect(page.locator('.Table.selected')).toBeVisible();
  expect(getContent(scene, id)).not.toHaveProperty('showCaption');
});

test('the press that plays a film does no more, and the keys after it are the player’s', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const url = 'https://example.com/pond.mp4';
  const content = { url, showMedia: true, mediaType: 'VIDEO', link: { url }, media: { url, width: 16, height: 9 } };
  seed.add('LINK', boardId, { location: onCanvas(boardId, 50, 4), content });
  await page.route(/pond\.mp4/, () => {});
  await visitBoard(page, scene);

  await getNote(page, 'One tree').click();
  await page.getByRole('button', { name: 'Play' }).click();
  await expect(page.locator('video')).toBeFocused();
  const note = getNote(page, 'One tree');
  const place = await getBox(note);
  await typeKeys(page, 'mk{ArrowRight}{ArrowDown}');
  await expect(page.locator('.Link.selected')).toHaveCount(0);
  await expect(note).toHaveText('One tree');
  expect(await getBox(note)).toEqual(place);
});

test('a text that is being written goes on after a look into a popup, and Space presses its tools', async ({
  page,
  scene,
}) => {
  async function lookInto(name: string) {
    await getButton(page, name).click();
    const popup = page.locator('.PopupPanel, .ContextMenu');
    await expect(popup).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(popup).toHaveCount(0);
  }
  addTable(scene);
  const location = onCanvas(scene.boardId, 90, 10);
  scene.seed.add('COLUMN', scene.boardId, { location, content: { title: 'Herb' } });
  const listId = scene.seed.add('TASK_LIST', scene.boardId, { location: onCanvas(scene.boardId, 90, 40) });
  scene.seed.add('TASK', listId, { location: inList(listId) });
  await visitBoard(page, scene);
  await dropNewNote(page, { x: 300, y: 400 });
  const note = getEditor(page);
  await typeKeys(page, 'Prune, then water{ControlOrMeta+Home}');
  await lookInto('Notifications');
  await page.keyboard.type('Dig. ');
  await expect(note).toHaveText('Dig. Prune, then water');
  await getButton(page, 'Collapse column').click();
  await getButton(page, 'Unsorted').click();
  await typeKeys(page, '{Backspace}{Backspace}: ');
  await expect(note).toHaveText('Dig: Prune, then water');
  for (const name of ['Notifications', 'Board menu', 'Quick notes']) {
    await lookInto(name);
    await expect(note, name).toBeFocused();
  }
  for (const [presses, entry] of [
    [['Export'], 'One-page PDF'],
    [['Board menu'], 'Rename'],
    [['View', 'Increase'], 'Zoom to fit'],
  ] as const) {
    for (const name of presses) await getButton(page, name).click();
    const next = page.locator('button', { hasText: entry });
    await expect(next).toBeVisible();
    await page.keyboard.press('Tab');
    await expect(next).toBeFocused();
    await page.keyboard.press('Escape');
    await expect(note).toBeFocused();
  }
  // A slider has keys of its own.
  await getButton(page, 'View').click();
  const zoom = page.getByRole('slider', { name: 'Zoom' });
  await zoom.click();
  await page.keyboard.press('ArrowLeft');
  await expect(zoom).toHaveText('100%');
  await page.keyboard.press('Escape');

  await typeKeys(page, '{ControlOrMeta+a}{Alt+F10}{Tab}');
  await expect(getButton(page, 'Bold')).toBeFocused();
  await page.keyboard.press('Space');
  await expect(note.locator('strong')).toHaveText('Dig: Prune, then water');

  await getCell(page, 0, 0).click();
  await expect(page.locator('.GridSurface')).toBeAttached();
  await getCell(page, 0, 0).click({ force: true });
  await page.keyboard.type('Oak');
  await page.getByRole('checkbox').click();
  await getButton(page, 'Expand column').click();
  await lookInto('Notifications');
  await typeKeys(page, ' tree{Enter}');
  await expect(getCell(page, 0, 0)).toHaveText('Oak tree');

  const title = page.getByText('Herb', { exact: true });
  await title.click();
  await title.click();
  await typeKeys(page, '{End}s');
  await lookInto('Notifications');
  await page.keyboard.press('Backspace');
  await expect(title).toBeVisible();

  await drag(page, await reachTool(page, 'link'), { x: 700, y: 700 });
  await page.keyboard.type('example.com');
  await lookInto('Quick notes');
  await page.keyboard.type('/elm\n');
  await expect(page.getByRole('link', { name: 'https://example.com/elm' })).toBeVisible();

  await drag(page, await reachTool(page, 'link'), { x: 1100, y: 700 });
  await getButton(page, 'Search').click();
  await page.keyboard.type('One tree\n');
  await expect(page.locator('.Card.selected')).toHaveText('One tree');
  await typeKeys(page, '{Escape} falls');
  await expect(getNote(page, 'One tree'), 'and not into the empty link').toHaveText('One tree falls');

  await dropNewNote(page, { x: 300, y: 550 });
  await getButton(page, 'Help').click();
  await page.getByRole('button', { name: 'Keyboard shortcuts' }).click();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(note).toBeFocused();
});
