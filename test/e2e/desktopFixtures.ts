import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium, expect, type Page } from '@playwright/test';
import { readSettings } from '#server/settings.ts';
import { signUp } from '#server/testing/apiClient.ts';
import { type ShellProcess, startShell } from '../../scripts/lib/startShell.ts';
import type { ServiceProcess } from '../support/serviceProcess.ts';
import { waitForBoard } from './accounts.ts';
import { test as base } from './fixtures.ts';

export type Desktop = {
  /** The real window, which stays under the shell's control. */
  page: Page;
  shell: ShellProcess;
  /** Goes to a route of the application: the window keeps it in the fragment. */
  goTo(path: string): Promise<unknown>;
  /** As the window's close button does. */
  pressClose(): Promise<void>;
};

async function connectToWindow(shell: ShellProcess): Promise<Desktop> {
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
export const test = base.extend<{ startDesktop(): Promise<Desktop> }>({
  startDesktop: async ({ service }, use) => {
    const shells: ShellProcess[] = [];
    const env = { ...service.env, QUORVINE_SHELL_TEST: process.env.QUORVINE_SHELL_TEST ?? 'headless' };
    await use(() => {
      const shell = startShell(service.origin, readSettings(env), env);
      shells.push(shell);
      return connectToWindow(shell);
    });
    await Promise.all(shells.map((shell) => shell.quit()));
  },
});

/** A new account, made through the API, on its home board. */
export async function enterNewAccountOnDesktop({ page, goTo }: Desktop, { origin }: ServiceProcess) {
  const account = await signUp(origin);
  await goTo(`/login-success#token=${account.token}`);
  await waitForBoard(page);
  return account;
}
