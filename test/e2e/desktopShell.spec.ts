import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { THEME_LOCAL_STORAGE_KEY, THEMES } from '#client/theme/themeConstants.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { readSettings } from '#server/settings.ts';
import { showOpenWindow, startShell } from '../../scripts/lib/startShell.ts';
import { enter } from './accounts.ts';
import { connectToWindow, enterNewAccountOnDesktop, setCloseMessage, test, typeLastWords } from './desktopFixtures.ts';
import { drag, reachTool } from './dragging.ts';
import { expect } from './fixtures.ts';
import { clickAway, expectNotes, writeNote } from './noteJourney.ts';

declare const desktopIntegration: DesktopIntegration;

test.slow();

async function choose(page: Page, menu: string, entry: string) {
  await page.getByRole('button', { name: 'Application menu' }).click();
  await page.getByRole('menuitem', { name: menu, exact: true }).click();
  const named = { name: entry, exact: true };
  await page.getByRole('menuitem', named).or(page.getByRole('menuitemcheckbox', named)).click();
}

const readClipboard = (page: Page) => page.evaluate(() => navigator.clipboard.readText());
const prefersDark = (page: Page) => page.evaluate(() => matchMedia('(prefers-color-scheme: dark)').matches);

test('the menu edits the open text and the board, by pointer and by keys', async ({ startDesktop, service }) => {
  const desktop = await startDesktop();
  const { page } = desktop;
  await enterNewAccountOnDesktop(desktop, service);

  await typeLastWords(page);
  await choose(page, 'Edit', 'Select All');
  await choose(page, 'Edit', 'Cut');
  await expect.poll(() => readClipboard(page)).toBe('The last word');
  await choose(page, 'Edit', 'Paste');
  await expectNotes(page, ['The last word']);
  // These keys open Edit, then go up past Check Spelling, Select All and Delete to Paste and Match Style.
  for (const key of ['F10', 'ArrowDown', 'Enter', 'ArrowUp', 'ArrowUp', 'ArrowUp', 'ArrowUp', 'Enter']) {
    await page.keyboard.press(key);
  }
  await expectNotes(page, ['The last wordThe last word']);

  await page.keyboard.press('Escape');
  await page.mouse.click(900, 600);
  await choose(page, 'Edit', 'Select All');
  await choose(page, 'Edit', 'Delete');
  await expectNotes(page, []);
  await choose(page, 'Edit', 'Undo');
  await expectNotes(page, ['The last wordThe last word']);

  const getWidth = () => page.evaluate(() => innerWidth);
  const fullWidth = await getWidth();
  await choose(page, 'View', 'Zoom In');
  await expect.poll(getWidth).toBeLessThan(fullWidth);
  await page.keyboard.press('ControlOrMeta+-');
  await expect(page.locator('#export-root')).toHaveCSS('transform', /matrix/);
  await choose(page, 'View', 'Actual Size');
  await expect.poll(getWidth).toBe(fullWidth);
  await expect(page.locator('#export-root'), 'the canvas is at its actual size too').toHaveCSS('transform', 'none');

  const address = service.origin + new URL(page.url()).hash.slice(1);
  await page.keyboard.press('ControlOrMeta+l');
  await expect.poll(() => readClipboard(page)).toBe(address);

  const isKeptFromBrowser = page.evaluate(
    () =>
      new Promise((resolve) =>
        addEventListener('keydown', (event) => event.key === 'n' && resolve(event.defaultPrevented)),
      ),
  );
  await page.keyboard.press('ControlOrMeta+n');
  expect(await isKeptFromBrowser, 'no tab of the browser opens').toBe(true);

  await page.keyboard.press('Shift+?');
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+[');
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await page.keyboard.press('ControlOrMeta+f');
  await expect(page.locator('.SearchInput')).toBeFocused();
  await choose(page, 'Edit', 'Paste');
  await expect(page.locator('.SearchInput')).toHaveValue(address);
});

test('Reload keeps the last word, the user, the board and the choice about spelling', async ({
  startDesktop,
  service,
  page: tab,
}) => {
  const desktop = await startDesktop();
  const { page } = desktop;
  const refusedUrls: string[] = [];
  page.on('response', (response) => response.status() === 403 && refusedUrls.push(response.url()));
  await enter(tab, service.origin, await enterNewAccountOnDesktop(desktop, service));
  await choose(page, 'Edit', 'Check Spelling');
  await typeLastWords(page);
  await expect(page.locator(':focus')).toHaveJSProperty('spellcheck', false);

  await page.evaluate(() => void Object.assign(document, { cookie: 'visitor=7; domain=127.0.0.1' }));
  const address = page.url();
  const reloading = page.waitForEvent('domcontentloaded');
  await page.keyboard.press('ControlOrMeta+r');
  await reloading;
  await expectNotes(page, ['The last word']);
  await expectNotes(tab, ['The last word']);
  expect(page.url()).toBe(address);
  expect(await page.evaluate(() => document.cookie)).toBe('visitor=7');
  await expect(page.locator('body')).toHaveJSProperty('spellcheck', false);
  await writeNote(page, 'Afterwards', { x: 700, y: 400 });
  await expectNotes(tab, ['The last word', 'Afterwards']);
  expect(refusedUrls).toEqual([]);
});

test('an unsent comment is asked about, also after an upload has ended, and a reload stays a reload', async ({
  startDesktop,
  service,
}) => {
  const desktop = await startDesktop();
  const { page, pressClose } = desktop;
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const question = page.getByRole('alertdialog', { name: 'Unsaved comments' });
  async function answer(name: string) {
    await question.getByRole('button', { name }).click();
    // Until it is gone from the page, the question takes all keys.
    await expect(page.locator('dialog')).toHaveCount(0);
  }
  await enterNewAccountOnDesktop(desktop, service);
  await drag(page, await reachTool(page, 'comment-thread'), { x: 500, y: 300 });
  await expect(page.locator('.CommentThread [contenteditable=true]')).toBeFocused();
  await page.keyboard.type('A tree\nWhich kind?');
  await clickAway(page);

  await press('Upload');
  await page
    .locator('.UploadForm input')
    .setInputFiles({ name: 'plan.txt', mimeType: 'text/plain', buffer: Buffer.from('Plan') });
  await expect(page.locator('.Inbox .File')).toContainText('Download');
  await pressClose();
  await answer('Keep open');

  await page.keyboard.press('F5');
  await answer('Cancel');
  await expect(page.getByText('Which kind?')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+r');
  await Promise.all([page.waitForEvent('load'), press('Reload anyway')]);
  await expect(page.locator('.CommentThread')).toBeVisible();
});

test('the next start has the bounds, the colour scheme and the choice about spelling of the last', async ({
  startDesktop,
}) => {
  const first = await startDesktop();
  const session = await first.page.context().newCDPSession(first.page);
  const { windowId } = await session.send('Browser.getWindowForTarget');
  await session.send('Browser.setWindowBounds', { windowId, bounds: { left: 40, top: 50, width: 900, height: 700 } });
  await choose(first.page, 'Edit', 'Check Spelling');
  await first.page.evaluate((entry) => localStorage.setItem(...entry), [THEME_LOCAL_STORAGE_KEY, THEMES.DARK] as const);
  await choose(first.page, 'File', 'Close');
  expect(await first.shell.ended).toBe(0);

  const { page } = await startDesktop();
  await expect(page.locator('body')).toHaveJSProperty('spellcheck', false);
  await expect(page.locator('[role=menuitemcheckbox]')).toHaveAttribute('aria-checked', 'false');
  await expect.poll(() => prefersDark(page)).toBe(true);
  expect(await page.evaluate(() => [screenX, screenY, outerWidth, outerHeight])).toEqual([40, 50, 900, 700]);
});

test('a second start hands over to the first', async ({ startDesktop, service }) => {
  const { shell } = await startDesktop();
  const env = { ...service.env, QUORVINE_SHELL_TEST: 'headless' };
  const settings = readSettings(env);

  const second = startShell(service.origin, settings, env);
  expect([await second.hasOpenedWindow, await second.ended]).toEqual([false, 0]);
  expect(await showOpenWindow(settings)).toBe(true);
  await shell.quit();
  expect(await showOpenWindow(settings)).toBe(false);
});

test('a crashed page comes back with its board and its colour scheme', async ({ startDesktop, service }) => {
  const desktop = await startDesktop();
  await enterNewAccountOnDesktop(desktop, service);
  await writeNote(desktop.page, 'Before', { x: 700, y: 400 });
  await desktop.page.keyboard.press('ControlOrMeta+Shift+d');
  await expect.poll(() => prefersDark(desktop.page)).toBe(true);

  const crashing = desktop.page.waitForEvent('crash');
  const session = await desktop.page.context().newCDPSession(desktop.page);
  session.send('Page.crash').catch(() => {});
  await crashing;

  await expect(async () => {
    const { page } = await connectToWindow(desktop.shell);
    await expectNotes(page, ['Before']);
    expect(await prefersDark(page)).toBe(true);
  }).toPass();
});

test('a download is saved beside an earlier one of its name, and closing still asks', async ({
  startDesktop,
  service,
}) => {
  const folder = join(service.dataDir, 'downloads');
  const profile = join(service.dataDir, 'desktop/profile/Default');
  mkdirSync(profile, { recursive: true });
  mkdirSync(folder);
  writeFileSync(join(profile, 'Preferences'), JSON.stringify({ download: { default_directory: folder } }));
  writeFileSync(join(folder, 'plan.txt'), 'Earlier');

  const { page } = await startDesktop();
  await expect(page.getByText('Log in to Quorvine')).toBeVisible();
  await setCloseMessage(page);
  await page.evaluate(() => {
    const href = URL.createObjectURL(new Blob(['Later']));
    Object.assign(document.createElement('a'), { href, download: 'plan.txt' }).click();
  });
  await expect(page.getByText('plan (1).txt was saved in downloads.')).toBeVisible();
  expect(readFileSync(join(folder, 'plan (1).txt'), 'utf8')).toBe('Later');
  expect(readFileSync(join(folder, 'plan.txt'), 'utf8')).toBe('Earlier');
  await choose(page, 'File', 'Close');
  await expect(page.getByRole('alertdialog')).toBeVisible();
});

test('the shell outlasts a dropped line and an action that it cannot read, and saves the last word after any other error', async ({
  startDesktop,
  service,
}) => {
  const faults = join(service.dataDir, 'faults.cjs');
  writeFileSync(faults, `process.on('message', (fields) => { throw Object.assign(new Error(), fields); });`);
  const first = await startDesktop(service.origin, { NODE_OPTIONS: `--require ${JSON.stringify(faults)}` });
  const { token } = await enterNewAccountOnDesktop(first, service);
  const readLog = () => readFileSync(join(first.shell.homeDir, 'main.log'), 'utf8');

  first.shell.child.send({ message: 'net::ERR_CONNECTION_CLOSED' });
  first.shell.child.send({ message: 'socket hang up', code: 'ECONNRESET' });
  await expect.poll(() => readLog().match(/we will ignore it/g)).toHaveLength(2);
  await first.page.evaluate(() =>
    desktopIntegration.sendClientAction({ type: 'ELEMENTS_LOAD', elements: { a: null } }),
  );
  await expect.poll(readLog).toContain('An action of type ELEMENTS_LOAD has failed and is left out');

  await service.stop();
  await typeLastWords(first.page);
  first.shell.child.send({ message: 'Broken on purpose', headers: { Authorization: token } });
  const box = first.page.getByRole('alertdialog', { name: 'Error' });
  await box.getByRole('button', { name: 'OK' }).click();
  expect(await first.shell.ended).toBe(1);
  expect(readLog()).toContain('An uncaught exception occurred: Broken on purpose');
  expect(readLog()).not.toContain(token);

  await service.start();
  await expectNotes((await startDesktop()).page, ['The last word']);
});
