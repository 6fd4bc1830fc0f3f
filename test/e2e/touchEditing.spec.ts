import { devices, type Locator, type Page } from '@playwright/test';
import { signUp } from '#server/testing/apiClient.ts';
import { seedNotes } from '../support/seedNotes.ts';
import { enter, enterNewAccount } from './accounts.ts';
import type { ScreenPoint } from './dragging.ts';
import { expect, test } from './fixtures.ts';
import { getBox } from './pageSteps.ts';

const SCREEN = { width: 390, height: 844 };
const KEYBOARD_HEIGHT = 336;

test.use({ userAgent: devices['iPhone 14'].userAgent, viewport: SCREEN, isMobile: true, hasTouch: true });

const tapButton = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().tap();

const getBottom = (part: Locator) => part.evaluate((node) => node.getBoundingClientRect().bottom);

async function raiseKeyboard(page: Page) {
  await page.evaluate((keyboardHeight) => {
    dispatchEvent(Object.assign(new Event('keyboardDidShow'), { keyboardHeight }));
  }, KEYBOARD_HEIGHT);
  // Until the toolbar has slid up with it, a tap may miss its buttons.
  await expect.poll(() => getBottom(page.locator('#toolbar'))).toBe(SCREEN.height - KEYBOARD_HEIGHT);
}

async function dragToolTo(page: Page, kind: string, to: ScreenPoint) {
  const tool = page.locator(`#element-tool-${kind}`);
  await tool.tap({ trial: true });
  const { x = 0, y = 0 } = (await tool.boundingBox()) ?? {};
  const browser = await page.context().newCDPSession(page);
  await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 30, y: y + 30 }] });
  for (const point of [{ x: x + 30, y: y - 20 }, { x: x + 30, y: y - 60 }, to]) {
    await browser.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [point] });
  }
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

test('a note is made, written above the keyboard, styled, thrown away and restored with one finger', async ({
  page,
  service,
}) => {
  await enterNewAccount(page, service.origin);
  const note = page.locator('.Element[data-element-id]');
  const editor = note.locator('[contenteditable="true"]');
  await tapButton(page, 'Add');
  await dragToolTo(page, 'card', { x: 195, y: 680 });
  await expect(editor).toBeFocused();

  await raiseKeyboard(page);
  await expect.poll(() => getBottom(note)).toBeLessThan(SCREEN.height - KEYBOARD_HEIGHT - 56);

  await page.keyboard.type('Milk');
  await tapButton(page, 'Text style');
  await expect(editor).not.toBeFocused();
  await tapButton(page, 'Large heading');
  await expect(page.locator('.Sheet')).toHaveCount(0);
  await expect(editor).toBeFocused();
  await page.keyboard.type(' and eggs');
  await tapButton(page, 'Done');
  await expect(note.locator('h1')).toHaveText('Milk and eggs');

  await note.tap();
  await page.locator('.MobileContextMenuTool').tap();
  await tapButton(page, 'Move to trash');
  await expect(note).toHaveCount(0);

  await tapButton(page, 'More');
  await tapButton(page, 'Trash');
  await tapButton(page, 'Restore');
  await expect(page.getByText('Your trash is empty')).toBeVisible();
  await tapButton(page, 'Close');
  await expect(note.locator('h1')).toHaveText('Milk and eggs');
});

test('the line that is being written stays above the keyboard', async ({ page, service }) => {
  await enterNewAccount(page, service.origin);
  await tapButton(page, 'Add');
  await dragToolTo(page, 'card', { x: 195, y: 300 });
  await expect(page.locator('[contenteditable="true"]')).toBeFocused();
  await raiseKeyboard(page);

  for (let line = 0; line < 15; line++) {
    await page.keyboard.type('And one more');
    await page.keyboard.press('Enter');
  }
  const lastLine = page.locator('[contenteditable="true"] p').last();
  const expectInSight = () => expect.poll(() => getBottom(lastLine)).toBeLessThan(SCREEN.height - KEYBOARD_HEIGHT - 56);
  await expectInSight();

  await page.evaluate(() => dispatchEvent(new Event('keyboardWillHide')));
  await expect.poll(() => getBottom(lastLine)).toBeGreaterThan(SCREEN.height - KEYBOARD_HEIGHT);
  await raiseKeyboard(page);
  await expectInSight();
});

test('a line of a document stays in sight under the keyboard and while it is styled', async ({ page, service }) => {
  await enterNewAccount(page, service.origin);
  await tapButton(page, 'Add');
  await dragToolTo(page, 'document', { x: 195, y: 300 });
  await tapButton(page, 'Open');
  const editor = page.locator('.MobileDocumentSheet [contenteditable="true"]');
  const lines = editor.locator('p');
  await expect(lines).toHaveCount(1);
  await page.keyboard.type('Line\n'.repeat(18));
  await tapButton(page, 'Done');

  const line = page.locator('.MobileDocumentSheet .ProseMirror p').nth(17);
  await line.tap();
  await expect(lines).toHaveCount(19);
  expect(await getBottom(line)).toBeGreaterThan(SCREEN.height - KEYBOARD_HEIGHT);
  await raiseKeyboard(page);
  await expect.poll(() => getBottom(line)).toBeLessThan(SCREEN.height - KEYBOARD_HEIGHT - 56);

  await tapButton(page, 'Text style');
  // Only then does a phone hide its keyboard, and the button moves away with it.
  await expect(editor).not.toBeFocused();
  await page.evaluate(() => dispatchEvent(new Event('keyboardWillHide')));
  const heading = page.getByRole('button', { name: 'Large heading' });
  await heading.tap({ trial: true });
  expect(await getBottom(line)).toBeLessThan((await getBox(heading)).y);
});

test('a native app is told what the page shows, and tells it of a crash and a shared text', async ({
  page,
  service,
}) => {
  const account = await signUp(service.origin);
  await seedNotes(service.origin, account, [
    { text: 'Here before', x: 2, y: 10 },
    { text: 'Far away', x: 200, y: 10 },
  ]);
  await enter(page, service.origin, account);

  const calls: Record<string, unknown> = {};
  await page.exposeFunction('recordCall', (name: string, options: unknown) => (calls[name] = options));
  await page.addInitScript((boardId) => {
    const record = (name: string) => (options: unknown) => Reflect.get(window, 'recordCall')(name, options);
    const listeners: Record<string, (payload: unknown) => void> = {};
    const Plugins = {
      QVToken: { setQvToken: record('token') },
      WebCrashReportPlugin: {
        getLatestUnreportedWebCrash: async () => ({ boardId, elementCount: 2, zoomLevel: 0.4 }),
        recordBoardData: record('board'),
        recordZoomLevel: record('zoom'),
      },
      SharePlugin: {
        addListener: async (name: string, listener: (payload: unknown) => void) => (listeners[name] = listener),
        listenerSetupComplete: async () => listeners.shareText?.({ text: 'From another app' }),
      },
    };
    Object.assign(window, { Capacitor: { getPlatform: () => 'ios', Plugins } });
  }, account.homeId);
  await page.goto(service.origin);

  await expect
    .poll(() => calls)
    .toMatchObject({
      token: { token: account.token },
      board: { boardId: account.homeId, elementCount: 3, zoomLevel: 1 },
    });
  const inbox = page.getByRole('button', { name: 'Unsorted 1' });
  await expect(inbox).toBeVisible();
  // To fit the board into the view would take a smaller scale than the one at which it crashed.
  await page.keyboard.press('z');
  await expect.poll(() => calls.board).toMatchObject({ zoomLevel: 0.5 });
  await inbox.tap();
  await expect(page.locator('.Sheet').getByText('From another app')).toBeVisible();
});
