import { get } from 'node:http';
import type { Page } from '@playwright/test';
import { electronSetCloseMessage } from '#common/electron/electronActions.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { buildRegistration } from '#server/testing/apiClient.ts';
import { enter, submitLogin, waitForBoard } from './accounts.ts';
import { type Desktop, enterNewAccountOnDesktop, test } from './desktopFixtures.ts';
import { expect } from './fixtures.ts';
import {
  deleteTogether,
  dropNewNote,
  expectBoard,
  expectFormattedNote,
  moveTogether,
  readBoard,
  registerAndArrive,
  reloadAndFindAllInPlace,
  signOutAndIn,
  writeFormattedNote,
  writeNote,
} from './noteJourney.ts';

declare const desktopIntegration: DesktopIntegration;

const expectNotes = (page: Page, texts: string[]) => expect(page.locator('#canvas-viewport .Card')).toHaveText(texts);

/** The editor stays open, and has not saved this yet. */
async function typeLastWords(page: Page) {
  await dropNewNote(page, { x: 300, y: 200 });
  await page.keyboard.type('The last word');
}

test.slow();

test('a person signs up and arranges notes in the window, and a browser follows', async ({
  startDesktop,
  page: tab,
}) => {
  const { page, goTo } = await startDesktop();
  const registration = buildRegistration();
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  const expectTabToFollow = async () => {
    await tab.setViewportSize(await page.evaluate(() => ({ width: innerWidth, height: innerHeight })));
    await expectBoard(tab, await readBoard(page));
  };

  await goTo('/register');
  await registerAndArrive(page, registration);
  await tab.goto('/');
  await submitLogin(tab, registration);
  await waitForBoard(tab);
  await signOutAndIn(page, registration);

  await writeFormattedNote(page, { x: 300, y: 200 });
  await expectFormattedNote(tab);
  await writeNote(page, 'Bench', { x: 300, y: 400 });
  await writeNote(page, 'Gate', { x: 700, y: 200 });
  await writeNote(page, 'Well', { x: 700, y: 400 });
  await moveTogether(page, ['Bench', 'Gate', 'Well']);
  await expectTabToFollow();
  await deleteTogether(page, ['Gate', 'Well']);
  await expectTabToFollow();

  await reloadAndFindAllInPlace(page);
  await expectFormattedNote(page);
  await writeNote(tab, 'From the browser', { x: 700, y: 200 });
  await expect(page.getByText('From the browser')).toBeVisible();
  await writeNote(page, 'After the reload', { x: 700, y: 400 });
  await expectTabToFollow();

  expect(errors).toEqual([]);
});

const ENDINGS: Record<string, (desktop: Desktop) => unknown> = {
  'its close button': ({ pressClose }) => pressClose(),
  'a signal to the shell': ({ shell }) => shell.child.kill('SIGTERM'),
};

for (const [name, end] of Object.entries(ENDINGS)) {
  test(`the last word outlasts ${name}, even while the service is away`, async ({
    startDesktop,
    service,
    page: tab,
  }) => {
    const first = await startDesktop();
    const account = await enterNewAccountOnDesktop(first, service);
    await writeNote(first.page, 'Before', { x: 700, y: 400 });
    await service.stop();
    await typeLastWords(first.page);
    await end(first);
    expect(await first.shell.ended).toBe(0);

    await service.start();
    const second = await startDesktop();
    await expectNotes(second.page, ['Before', 'The last word']);
    await enter(tab, service.origin, account);
    await expectNotes(tab, ['Before', 'The last word']);
  });
}

test('a reload keeps the last word, and closing asks while something would be lost', async ({
  startDesktop,
  service,
  page: tab,
}) => {
  const desktop = await startDesktop();
  const { page, pressClose, shell } = desktop;
  await enter(tab, service.origin, await enterNewAccountOnDesktop(desktop, service));
  await typeLastWords(page);
  await page.reload();
  await expectNotes(page, ['The last word']);
  await expectNotes(tab, ['The last word']);

  const action = electronSetCloseMessage({ title: 'In-progress uploads', message: 'They will be lost' });
  await page.evaluate((sent) => desktopIntegration.sendClientAction(sent), action);
  // The shell has told the bridge by the time when it answers what was asked after that.
  await page.evaluate(() => void desktopIntegration.requestSessionIdSync());

  for (const answer of ['dismiss', 'accept'] as const) {
    const asking = page.waitForEvent('dialog', (dialog) => dialog.type() === 'confirm');
    await pressClose();
    const question = await asking;
    expect(question.message()).toContain('In-progress uploads');
    await question[answer]();
  }
  expect(await shell.ended).toBe(0);
});

test('the bridge and the state are for the window alone', async ({ startDesktop, service }) => {
  const { page } = await startDesktop();
  const { origin, host, port } = new URL(page.url());

  const listBridgeNames = () =>
    Object.getOwnPropertyNames(window).filter((name) => /desktopInt|quorvineShell/.test(name));
  // The first gets a process of its own, the second shares the window's.
  for (const address of [`${service.origin}/site`, 'data:text/html,Foreign']) {
    const loading = page.waitForEvent('framenavigated', (frame) => frame.url().startsWith(address));
    await page.evaluate(
      (src) => document.body.append(Object.assign(document.createElement('iframe'), { src })),
      address,
    );
    expect(await (await loading).evaluate(listBridgeNames)).toEqual([]);
  }
  expect(await page.evaluate(listBridgeNames)).toEqual(['desktopIntegration']);

  const headers = { host, origin, 'sec-fetch-site': 'same-origin' };
  const request = { host: '127.0.0.1', port, method: 'POST', path: '/host/sync/sync-request-state', headers };
  expect(await new Promise((resolve) => get(request, ({ statusCode }) => resolve(statusCode)))).toBe(403);
});
