import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium, expect, type Page } from '@playwright/test';
import { electronClearCloseMessage, electronSetCloseMessage } from '#common/electron/electronActions.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { readSettings } from '#server/settings.ts';
import { signUp } from '#server/testing/apiClient.ts';
import { type ShellProcess, startShell } from '../../scripts/lib/startShell.ts';
import type { ServiceProcess } from '../support/serviceProcess.ts';
import { enterOnDesktop } from './accounts.ts';
import { test as base } from './fixtures.ts';
import { dropNewNote } from './noteJourney.ts';

declare const desktopIntegration: DesktopIntegration;

export type Desktop = {
  /** The real window, which stays under the shell's control. */
  page: Page;
  shell: ShellProcess;
  /** Goes to a route of the application: the window keeps it in the fragment. */
  goTo(path: string): Promise<unknown>;
  /** Closes the window as its close button does. */
  pressClose(): Promise<void>;
};

export async function connectToWindow(shell: ShellProcess): Promise<Desktop> {
  expect(await shell.hasOpenedWindow, 'the shell opens its window').toBe(true);
  const [port] = (await readFile(join(shell.homeDir, 'profile/DevToolsActivePort'), 'utf8')).split('\n');
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true });
  const [page] = browser.contexts().flatMap((context) => context.pages());
  if (!page) throw new Error('The browser has no window.');
  // Without a listener Playwright would answer the dialogs that are the shell's to answer.
  page.on('dialog', () => {});
  await page.waitForURL(/quorvine\.localhost/);
  return {
    page,
    shell,
    goTo: (path) => page.evaluate((route) => location.assign(`#${route}`), path),
    pressClose: () => page.close({ runBeforeUnload: true }),
  };
}

/** `startDesktop` starts the shell and its window, without a screen. Starts within one test share the user's data. */
export const test = base.extend<{
  startDesktop(serviceOrigin?: string, moreEnv?: NodeJS.ProcessEnv): Promise<Desktop>;
}>({
  hasOwnService: true,
  startDesktop: async ({ service }, use) => {
    const shells: ShellProcess[] = [];
    await use((serviceOrigin = service.origin, moreEnv = {}) => {
      const env = { ...service.env, QUORVINE_SHELL_TEST: process.env.QUORVINE_SHELL_TEST ?? 'headless' };
      const shell = startShell(serviceOrigin, readSettings(env), { ...env, ...moreEnv });
      shells.push(shell);
      return connectToWindow(shell);
    });
    await Promise.all(shells.map((shell) => shell.quit()));
  },
});

/** A new account, made through the API, on its home board. */
export async function enterNewAccountOnDesktop({ page, goTo }: Desktop, { origin }: ServiceProcess) {
  const account = await signUp(origin);
  await enterOnDesktop({ page, goTo }, account);
  return account;
}

/** The editor stays open, and has not saved this yet. */
export async function typeLastWords(page: Page) {
  await dropNewNote(page, { x: 300, y: 200 });
  await page.keyboard.type('The last word');
}

export async function setCloseMessage(page: Page, isAtStake = true) {
  const message = { title: 'In-progress uploads', message: 'They will be lost' };
  const action = isAtStake ? electronSetCloseMessage(message) : electronClearCloseMessage();
  await page.evaluate((sent) => desktopIntegration.sendClientAction(sent), action);
  // The shell has told the bridge by the time when it answers what was asked after that.
  await page.evaluate(() => void desktopIntegration.requestSessionIdSync());
}
