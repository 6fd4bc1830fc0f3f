import { expect } from '@playwright/test';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { hasWholeFocusRing } from './pageSteps.ts';
import { addNote, getNote, getSelectedNotes, join, test, visitBoard } from './scene.ts';

test('Tab goes from element to element in reading order, and Escape leaves them', async ({ page, scene }) => {
  addNote(scene, 'Far below', 4, 200);
  addNote(scene, 'Beside', 60, 6);
  await visitBoard(page, scene);
  const element = (name: string) => page.getByRole('group', { name });

  await getNote(page, 'One tree').click();
  await expect(page.getByRole('textbox', { name: 'Note: One tree' })).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(element('Note: Beside')).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(element('Note: Far below')).toBeFocused();
  await expect(element('Note: Far below')).toBeInViewport({ ratio: 1 });
  await page.keyboard.press('Shift+Tab');
  await expect(getSelectedNotes(page)).toHaveText(['Beside']);

  for (let press = 0; press < 12; press++) await page.keyboard.press('Shift+ArrowRight');
  await expect(element('Note: Beside')).toBeInViewport({ ratio: 1 });

  await page.keyboard.press('Enter');
  await expect(page.locator('.Card [contenteditable="true"]')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(element('Note: Beside')).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(element('Note: Far below')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(getSelectedNotes(page)).toHaveCount(0);
  await page.keyboard.press('Shift+Tab');
  await expect(element('Note: Far below')).toBeFocused();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Tab');
  await expect(page.locator('#canvas-viewport :focus')).toHaveCount(0);
  await page.keyboard.press('Shift+Tab');
  await expect(element('Note: Far below')).toBeFocused();
  expect(await hasWholeFocusRing(page.getByRole('button', { name: 'Trash' }))).toBe(true);
});

test('Tab goes on beside what was deleted or cut, and leads to what somebody else has selected', async ({
  browser,
  page,
  scene,
}) => {
  for (const [index, name] of ['Ash', 'Elm', 'Fir', 'Yew'].entries()) addNote(scene, name, 4, 20 + index * 10);
  const bens = await join(browser, scene, 'Ben');
  await visitBoard(page, scene);
  const element = (name: string) => page.getByRole('group', { name });
  await getNote(page, 'Ash').click();
  await page.keyboard.press('Tab');
  await expect(element('Note: Elm')).toBeFocused();
  await page.keyboard.press('Delete');
  await expect(getNote(page, 'Elm')).toHaveCount(0);
  await page.keyboard.press('Tab');
  await expect(element('Note: Fir')).toBeFocused();

  await getNote(bens, 'Yew').click();
  await expect(page.locator('[data-held]')).toHaveCount(1);
  await page.keyboard.press('ControlOrMeta+x');
  await expect(getNote(page, 'Fir')).toHaveCount(0);
  await page.keyboard.press('Tab');
  await expect(element('Note: Yew')).toBeFocused();
  await expect(getSelectedNotes(page)).toHaveCount(0);
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(getSelectedNotes(page)).toHaveText(['Yew']);
});

test('what a key has closed hands the focus on, and what the focus leaves closes', async ({ page, scene }) => {
  scene.seed.add('COLUMN', scene.boardId, { location: onCanvas(scene.boardId, 60, 4), content: { title: 'Beds' } });
  await visitBoard(page, scene);
  const column = page.getByRole('group', { name: 'Column: Beds 0 cards' });

  await getNote(page, 'One tree').click();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(column).toBeFocused();
  await page.keyboard.press('Shift+F10');
  await expect(page.getByRole('menu')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(column).toBeFocused();

  const unsorted = page.getByRole('button', { name: 'Unsorted' });
  await unsorted.press('Enter');
  await expect(page.getByRole('button', { name: 'Close' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(unsorted).toBeFocused();

  const link = page.getByRole('link', { name: 'How to install it' });
  await page.getByRole('button', { name: 'Quick notes' }).press('Enter');
  await expect(link).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Search' })).toBeFocused();
  await expect(link).toHaveCount(0);

  await page.getByRole('button', { name: 'Trash' }).press('Enter');
  await expect(page.getByText('Your trash is empty')).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(page.getByText('Your trash is empty')).toHaveCount(0);

  await expect(page.getByRole('group', { name: 'Note: One tree' })).toBeFocused();
  async function deleteAndRestore() {
    await page.keyboard.press('Delete');
    await page.getByRole('button', { name: 'Trash' }).press('Enter');
    await page.getByRole('button', { name: 'Restore' }).press('Enter');
  }
  await deleteAndRestore();
  await expect(page.getByRole('textbox', { name: 'Note: One tree' })).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(column).toBeFocused();
  await deleteAndRestore();
  await expect(page.locator('.Column.selected')).toBeVisible();
  await page.keyboard.press('Shift+Tab');
  await expect(page.getByRole('group', { name: 'Note: One tree' })).toBeFocused();

  await page.keyboard.press('Delete');
  await page.getByRole('button', { name: 'Trash' }).click();
  await page.locator('.TrashElement').click();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('button', { name: 'Restore' })).toBeFocused();
});

test('the menu key opens the menu of a card that was clicked, and otherwise that of the board, in its middle', async ({
  page,
  scene,
}) => {
  await visitBoard(page, scene);
  await getNote(page, 'One tree').click();
  await expect(page.getByRole('textbox', { name: 'Note: One tree' })).toBeFocused();
  await page.keyboard.press('Shift+F10');
  await expect(page.getByRole('menuitem', { name: 'Duplicate' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('group', { name: 'Note: One tree' })).toBeFocused();

  await page.keyboard.press('Escape');
  await page.keyboard.press('Shift+F10');
  await page.getByRole('menuitem', { name: 'New note' }).press('Enter');
  await expect(page.locator('.Card [contenteditable="true"]')).toBeInViewport({ ratio: 1 });
});

test('Tab goes on from where one was last', async ({ page, scene }) => {
  scene.seed.add('BOARD', scene.boardId, { location: onCanvas(scene.boardId, 60, 4), content: { title: 'Pond' } });
  const loose = { textContent: convertSimpleStringToTiptapContent('Loose') };
  scene.seed.add('CARD', scene.boardId, { location: inList(scene.boardId), content: loose });
  const listId = scene.seed.add('TASK_LIST', scene.boardId, { location: onCanvas(scene.boardId, 4, 60) });
  for (const score of [0, 1]) scene.seed.add('TASK', listId, { location: inList(listId, score) });
  addNote(scene, 'Below', 4, 40);
  await visitBoard(page, scene);
  const tile = page.getByRole('group', { name: 'Board: Pond' });

  await getNote(page, 'One tree').click();
  await expect(page.getByRole('textbox', { name: 'Note: One tree' })).toBeFocused();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Shift+Tab');
  await expect(page.getByRole('group', { name: 'Note: One tree' })).toBeFocused();

  await page.keyboard.press('Escape');
  await page.keyboard.press('Shift+Slash');
  await expect(page.getByRole('dialog')).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.keyboard.press('Tab');
  await expect(page.getByRole('group', { name: 'Note: One tree' })).toBeFocused();

  await page.keyboard.press('Escape');
  // As when another window has been in front for a while.
  await page.evaluate(() => {
    for (const type of ['focusout', 'focusin'])
      document.activeElement?.dispatchEvent(new FocusEvent(type, { bubbles: true }));
  });
  await page.keyboard.press('Tab');
  await expect(page.getByRole('group', { name: 'Note: One tree' })).toBeFocused();

  await page.keyboard.press('Tab');
  await expect(tile).toBeFocused();
  // Only a node that was there before is read out when its text changes.
  const announcement = await page.locator('[aria-live="polite"]', { hasText: 'Courtyard garden' }).elementHandle();
  await page.keyboard.press('Space');
  await expect(page).toHaveTitle(/Pond/);
  await expect.poll(() => announcement?.textContent()).toBe('Pond');
  await page.keyboard.press('ControlOrMeta+u');
  await expect(getNote(page, 'One tree')).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(tile).toBeFocused();

  await tile.getByText('Pond').click();
  await expect(page.getByRole('textbox', { name: 'Title' })).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('group', { name: 'Note: Below' })).toBeFocused();

  async function tickAndGoOn() {
    await page.getByRole('checkbox').first().click();
    await page.keyboard.press('Tab');
    await expect(page.getByRole('checkbox').last()).toBeFocused();
  }
  await page.mouse.click(900, 700);
  await tickAndGoOn();
  await getNote(page, 'Below').click();
  await page.keyboard.press('Delete');
  await tickAndGoOn();

  await page.getByRole('button', { name: 'Unsorted' }).click();
  await page.getByText('Loose').click();
  for (const key of ['Escape', 'ControlOrMeta+\\', 'Tab']) await page.keyboard.press(key);
  await expect(page.getByRole('link', { name: 'Home' }), 'not a note in the closed list').toBeFocused();
});

test('a document that Escape closes hands the focus back to its tile', async ({ page, scene }) => {
  scene.seed.add('DOCUMENT', scene.boardId, { location: onCanvas(scene.boardId, 60, 4), content: { title: 'Plan' } });
  await visitBoard(page, scene);

  await getNote(page, 'One tree').click();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  const text = page.getByRole('dialog', { name: 'Plan' }).locator('[contenteditable="true"]');
  await expect(text).toBeFocused();
  for (const name of ['Text style', 'Export']) {
    await page.keyboard.press('Alt+F10');
    await expect(page.getByRole('dialog').getByRole('button', { name })).toBeFocused();
  }
  await page.keyboard.press('Alt+F10');
  await expect(text).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('group', { name: 'Document: Plan' })).toBeFocused();

  await page.keyboard.press('Space');
  await page.getByRole('dialog').getByRole('button', { name: 'Export' }).press('Enter');
  await page.getByRole('button', { name: 'Word' }).press('Enter');
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('group', { name: 'Document: Plan' })).toBeFocused();
});

test('whoever may only read sees where the focus is, and Space opens a document', async ({ browser, page, scene }) => {
  scene.seed.add('DOCUMENT', scene.boardId, { location: onCanvas(scene.boardId, 60, 4), content: { title: 'Plan' } });
  const reader = await join(browser, scene, 'Rae', PERMISSION_VALUES.READ_ONLY);
  await reader.locator('#canvas-viewport').click({ position: { x: 900, y: 600 } });
  await reader.keyboard.press('Tab');
  await expect(reader.getByRole('group', { name: 'Note: One tree' })).toHaveCSS('outline-style', 'solid');
  await reader.keyboard.press('Tab');
  await reader.keyboard.press('Space');
  await expect(reader.getByRole('dialog', { name: 'Plan' })).toBeVisible();
  await page.close();
});

test('from a to-do, a key leads to the tools for to-dos', async ({ page, scene }) => {
  const list = scene.seed.add('TASK_LIST', scene.boardId, { location: onCanvas(scene.boardId, 60, 4) });
  scene.seed.add('TASK', list, { location: inList(list, 0) });
  await visitBoard(page, scene);
  await getNote(page, 'One tree').click();
  for (let press = 0; press < 2; press++) await page.keyboard.press('Tab');
  await expect(page.getByRole('group', { name: 'To-do', exact: true })).toHaveCSS('outline-style', 'solid');
  await page.keyboard.press('Alt+F10');
  await expect(page.locator('#toolbar :focus')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Due date' })).toBeVisible();
  await page.keyboard.press('Alt+F10');
  await page.keyboard.type('Dig');
  await expect(page.locator('.Task')).toHaveText('Dig');
});

test('the cards in the inbox are stops too', async ({ page, scene }) => {
  for (const [score, text] of ['Seeds', 'Soil', 'Sun'].entries()) {
    scene.seed.add('CARD', scene.boardId, {
      location: { parentId: scene.boardId, section: 'INBOX', position: { score } },
      content: { textContent: convertSimpleStringToTiptapContent(text) },
    });
  }
  await visitBoard(page, scene);
  const element = (name: string) => page.getByRole('group', { name });

  await page.getByRole('button', { name: 'Unsorted' }).press('Enter');
  await expect(page.getByRole('button', { name: 'Close' })).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(element('Note: Seeds')).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(element('Note: Soil')).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Delete');
  await expect(page.locator('#Inbox .Card')).toHaveText(['Soil', 'Sun']);
  await page.keyboard.press('Tab');
  await expect(element('Note: Soil')).toBeFocused();
});

test('a key leads from an element to its tools and back, and the focus goes on to a copy', async ({ page, scene }) => {
  const { seed, boardId } = scene;
  const image = { original: '/apple-touch-icon.png', width: 180, height: 180 };
  seed.add('IMAGE', boardId, {
    location: onCanvas(boardId, 60, 4),
    content: { image, uploadFilename: 'Old oak.png' },
  });
  addNote(scene, 'Below', 4, 40);
  await visitBoard(page, scene);
  // Only a picture that has been drawn has a name.
  await expect(page.getByRole('img', { name: 'Old oak.png' })).toBeVisible();
  const picture = page.getByRole('group', { name: 'Image: Old oak.png' });

  await getNote(page, 'One tree').click();
  await page.keyboard.press('Tab');
  await expect(picture).toBeFocused();
  const firstTool = page.getByRole('button', { name: 'Color', exact: true });
  await expect(firstTool).toBeVisible();
  await page.keyboard.press('Alt+F10');
  await expect(firstTool).toBeFocused();
  await expect(page.locator('.Image.selected')).toBeVisible();
  await page.keyboard.press('Alt+F10');
  await expect(picture).toBeFocused();

  await page.keyboard.press('Tab');
  await page.keyboard.press('ControlOrMeta+d');
  await expect(getNote(page, 'Below')).toHaveCount(2);
  const focusedCard = page.locator('.CanvasElement .Element:focus .Card.selected');
  await expect(focusedCard).toHaveText('Below');
  for (const key of ['ControlOrMeta+c', 'Escape', 'ControlOrMeta+v']) await page.keyboard.press(key);
  await expect(getNote(page, 'Below')).toHaveCount(3);
  await expect(focusedCard).toHaveText('Below');
});

test('in forced colors, cards, boxes, switches, dialogs and the selected cell have an edge', async ({
  page,
  scene,
}) => {
  const { seed, boardId } = scene;
  const list = seed.add('TASK_LIST', boardId, { location: onCanvas(boardId, 50, 4) });
  seed.add('TASK', list, { location: inList(list, 0) });
  const tableContent = { data: [[{ value: null }, { value: null }]], colWidthsGU: [12, 12] };
  seed.add('TABLE', boardId, { location: onCanvas(boardId, 50, 30), content: { tableContent, width: 24 } });
  await page.emulateMedia({ forcedColors: 'active' });
  await visitBoard(page, scene);

  async function expectEdge(selector: string) {
    const edge = page.locator(selector).first();
    await expect(edge).toBeVisible();
    const width = await edge.evaluate((node) => {
      const { outlineStyle, outlineWidth, borderTopWidth } = getComputedStyle(node);
      return Math.max(outlineStyle === 'none' ? 0 : parseFloat(outlineWidth), parseFloat(borderTopWidth));
    });
    expect(width, selector).toBeGreaterThan(0);
  }

  for (const selector of ['.Card', '.TaskList', '.Task .Checkbox']) await expectEdge(selector);
  await page.locator('.TableCell').first().click();
  await page.keyboard.press('Enter');
  await expectEdge('.CellArea.current-cell');
  await page.getByRole('button', { name: 'Share', exact: true }).click();
  for (const selector of ['.Modal', '.Modal .ToggleButton']) await expectEdge(selector);
});

test('in dark forced colors, the pictures of tools and boards and the words that were found can be seen', async ({
  page,
  scene,
}) => {
  const svg = btoa('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1 1"><path d="M0 0h1v1H0z"/></svg>');
  const content = { title: 'Shed', icon: { id: 'square', type: 'svg', name: 'square', svg } } as const;
  scene.seed.add('BOARD', scene.boardId, { location: onCanvas(scene.boardId, 4, 14), content });
  await page.emulateMedia({ forcedColors: 'active', colorScheme: 'dark' });
  await visitBoard(page, scene);
  const readStyle = (selector: string) =>
    page
      .locator(selector)
      .first()
      .evaluate((node) => {
        const { color, backgroundColor } = getComputedStyle(node);
        return { color, backgroundColor };
      });

  const { color } = await readStyle('.Tool .tool-name');
  expect((await readStyle('.Tool .toolbar-upload')).color).toBe(color);
  expect((await readStyle('.Board .SVGIcon')).backgroundColor).toBe(color);

  await page.keyboard.press('ControlOrMeta+f');
  await page.getByRole('textbox', { name: 'Search your boards' }).fill('tree');
  await expect(page.locator('mark')).toBeVisible();
  const found = await readStyle('mark');
  expect(found.backgroundColor).not.toBe('rgba(0, 0, 0, 0)');
  expect(found.backgroundColor).not.toBe(found.color);
  // A search that is cut off is an error in the log.
  await page.waitForLoadState('networkidle');
});
