import type { Locator, Page } from '@playwright/test';
import { enter, enterNewAccount } from './accounts.ts';
import { drag } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { getBox, holdCode } from './pageSteps.ts';

const EMPTY_CANVAS = { x: 1000, y: 750 };

const getText = (page: Page) => page.locator('.Card .ProseMirror');
const clickAway = (page: Page) => page.mouse.click(EMPTY_CANVAS.x, EMPTY_CANVAS.y);

async function startNote(page: Page, origin: string) {
  const account = await enterNewAccount(page, origin);
  await drag(page, page.locator('#element-tool-card'), { x: 500, y: 200 });
  await expect(page.locator('.Card :focus')).toBeAttached();
  return account;
}

/** The box of every line fragment, relative to the text's own corner. */
const getLineBoxes = (text: Locator) =>
  text.evaluate(async (root) => {
    await document.fonts.ready;
    const range = document.createRange();
    range.selectNodeContents(root);
    const origin = root.getBoundingClientRect();
    return [origin, ...range.getClientRects()].map(({ x, y, width, height }) => [
      x - origin.x,
      y - origin.y,
      width,
      height,
    ]);
  });

async function clickBeforeLastCharacter(page: Page, block: Locator) {
  const { x, y } = await block.evaluate((node) => {
    const text = node.lastChild as Text;
    const range = document.createRange();
    range.setStart(text, text.length - 1);
    range.setEnd(text, text.length);
    const { left, top, height } = range.getBoundingClientRect();
    return { x: left + 1, y: top + height / 2 };
  });
  await page.mouse.click(x, y);
}

test('a formatted text stays in place as its editor goes and comes, with the caret at the click', async ({
  page,
  service,
}) => {
  await startNote(page, service.origin);
  const text = getText(page);
  await expect(text).toBeFocused();
  await page.keyboard.type(
    '# Plan\nA *bold* office line that is   long enough to wrap at www.example.com and `code` too\n',
  );
  await page.keyboard.type('- one\ntwo\n\n[x] done\n\n> quoted\n\nlast');
  const whileEditing = await getLineBoxes(text);

  await clickAway(page);
  await expect(text).not.toHaveAttribute('contenteditable');
  expect(await getLineBoxes(text)).toEqual(whileEditing);

  await text.locator('h1').click();
  await expect(text).not.toHaveAttribute('contenteditable');
  await clickBeforeLastCharacter(page, text.locator('li p').first());
  await page.keyboard.type('c');
  await expect(text.locator('li').first()).toHaveText('once');

  const { x, y } = await getBox(text.locator('h1'));
  await page.mouse.move(x - 5, y + 5);
  await page.mouse.down();
  await page.mouse.move(x + 500, y + 5);
  await page.mouse.up();
  await page.keyboard.type('Garden');
  await expect(text.locator('h1'), 'a press beside the text marks from its line on').toHaveText('Garden');
});

test('marked words are dragged to another place, which is shown, and an address out of another window', async ({
  page,
  service,
}) => {
  await startNote(page, service.origin);
  await page.keyboard.type('oaks and elms');
  const text = getText(page);
  const line = text.locator('p');
  await line.dblclick({ position: { x: 12, y: 8 } });
  await page.mouse.down();
  for (const x of [20, 100, 200]) await line.hover({ position: { x, y: 8 } });
  await expect(page.locator('.prosemirror-dropcursor-inline')).toBeVisible();
  await page.mouse.up();
  await expect(text).toHaveText(/^ ?and elms ?oaks$/);

  await line.evaluate((node) => {
    const dataTransfer = new DataTransfer();
    for (const type of ['text/uri-list', 'text/plain']) dataTransfer.setData(type, 'https://trees.example/');
    const { left: clientX, bottom: clientY } = node.getBoundingClientRect();
    node.dispatchEvent(new DragEvent('drop', { dataTransfer, clientX, clientY, bubbles: true, cancelable: true }));
  });
  await expect(text).toContainText('trees.example');
});

test('no key is lost while the editor loads', async ({ page, service }) => {
  const letArrive = await holdCode(page, /assets\/editorCore-/);
  await startNote(page, service.origin);

  await page.keyboard.type('- earlx');
  await page.keyboard.press('Backspace');
  await page.keyboard.type('y\nbir');
  letArrive();
  await page.keyboard.type('ds fly', { delay: 30 });
  await expect(getText(page).locator('li')).toHaveText(['early', 'birds fly']);
});

test('undo works in the editor and after it, and another browser follows', async ({ page, browser, service }) => {
  const account = await startNote(page, service.origin);
  const other = await browser.newPage({ baseURL: service.origin });
  await enter(other, service.origin, account);
  await page.keyboard.type('first');
  await clickAway(page);
  await expect(getText(other)).toHaveText('first');

  await getText(page).click();
  await page.keyboard.type(', second');
  await page.keyboard.press('ControlOrMeta+z');
  await expect(getText(page)).toHaveText('first');
  await page.keyboard.press('ControlOrMeta+Shift+z');
  await page.keyboard.press('Escape');
  await expect(getText(other)).toHaveText('first, second');

  await page.keyboard.press('ControlOrMeta+z');
  await expect(getText(page)).toHaveText('first');
  await expect(getText(other)).toHaveText('first');
  await other.close();
});

test('undo takes back a new note in which nothing is written', async ({ page, service }) => {
  await startNote(page, service.origin);
  await page.keyboard.press('ControlOrMeta+z');
  await expect(page.locator('.Card')).toHaveCount(0);
});

test("the header's undo takes back unsaved typing, and redo brings it back", async ({ page, service }) => {
  await startNote(page, service.origin);
  await expect(getText(page)).toBeFocused();
  await page.keyboard.type('unsaved');
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(getText(page)).toHaveText('');
  await page.getByRole('button', { name: 'Redo' }).click();
  await expect(getText(page)).toHaveText('unsaved');

  await page.reload();
  await getText(page).click();
  await page.keyboard.press('Enter');
  await page.keyboard.type(' again');
  await page.getByRole('button', { name: 'Undo' }).click({ timeout: 2000 });
  await expect(getText(page)).toHaveText('unsaved');
  await expect(page.getByRole('button', { name: 'Undo' })).toBeDisabled();
});

test('the caret stays in view when a pasted text is longer than the board, and the note when that is undone', async ({
  page,
  context,
  service,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await startNote(page, service.origin);
  await expect(getText(page)).toBeFocused();
  await page.evaluate(() => navigator.clipboard.writeText('Oak\n'.repeat(200)));
  await page.keyboard.press('ControlOrMeta+v');
  await expect(getText(page).locator('p').last()).toBeInViewport();
  await page.keyboard.press('Escape');
  await page.keyboard.press('ControlOrMeta+z');
  await expect(getText(page)).toHaveText('');
  await expect(getText(page)).toBeInViewport();
});

test('the board stays in view when a long note goes at whose end one stands', async ({ page, context, service }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await startNote(page, service.origin);
  await page.keyboard.type('Ash');
  await clickAway(page);
  await page.evaluate(() => navigator.clipboard.writeText('Oak\n'.repeat(200)));

  for (const goes of ['ControlOrMeta+z', 'Delete']) {
    await page.keyboard.press('ControlOrMeta+v');
    const end = getText(page).filter({ hasText: 'Oak' }).locator('p').last();
    await end.scrollIntoViewIfNeeded();
    await expect(end).toBeInViewport();
    await page.keyboard.press(goes);
    await expect(getText(page)).toHaveText('Ash');
    await expect(getText(page)).toBeInViewport();
  }
});

test('text typed just before a reload is kept', async ({ page, service }) => {
  await startNote(page, service.origin);
  await expect(getText(page)).toBeFocused();
  await page.keyboard.type('last words');
  await page.reload();
  await expect(getText(page)).toHaveText('last words');
});
