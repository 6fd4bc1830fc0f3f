import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { getFeedFolder } from '#server/app/components/versions/serveUpdates.ts';
import { getReleaseFolders } from '#shell/host/updater/releaseFolders.ts';
import { publishRelease } from '../../scripts/lib/publishRelease.ts';
import { buildArchive, createReleaseKeys } from '../support/releases.ts';
import type { ServiceProcess } from '../support/serviceProcess.ts';
import { enterNewAccountOnDesktop, test } from './desktopFixtures.ts';
import { expect } from './fixtures.ts';

/** Gives the shells of this test a key, and returns the function that offers them a release. */
function setUpFeed({ dataDir, env }: ServiceProcess) {
  const { publicKey, privateKey } = createReleaseKeys();
  const keyFile = join(dataDir, 'key.pub');
  writeFileSync(keyFile, publicKey);
  Object.assign(env, { QUORVINE_UPDATE_KEY: keyFile });
  return () => {
    const folder = getFeedFolder(dataDir);
    return join(folder, publishRelease(folder, '99.0.0', buildArchive('99.0.0'), privateKey).file);
  };
}

test('a broken update fails, and after a retry the mended one is announced and installed', async ({
  service,
  startDesktop,
}) => {
  const publish = setUpFeed(service);
  writeFileSync(publish(), 'broken');
  const desktop = await startDesktop();
  const { page, shell } = desktop;
  await enterNewAccountOnDesktop(desktop, service);
  await page.getByRole('button', { name: 'Settings' }).click();
  await expect(page.locator('.UpdateStatus')).toContainText('Update failed');

  publish();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByRole('tooltip')).toHaveText('A new version of Quorvine is ready to install');
  await page.getByRole('button', { name: 'Install update' }).click({ noWaitAfter: true });
  expect(await shell.ended).toBe(0);
  expect(getReleaseFolders(shell.homeDir).listInstalled()).toMatchObject([{ version: '99.0.0' }]);
});

test('closing the window installs a downloaded update', async ({ service, startDesktop }) => {
  setUpFeed(service)();
  const desktop = await startDesktop();
  await enterNewAccountOnDesktop(desktop, service);
  await expect(desktop.page.locator('.UpdateNotify')).toBeVisible();

  await desktop.pressClose();
  await desktop.shell.ended;
  expect(getReleaseFolders(desktop.shell.homeDir).listInstalled()).toHaveLength(1);
});

test('the warning of an unsupported browser keeps screen and keyboard from a modal that opens later', async ({
  browser,
  baseURL,
}) => {
  const page = await browser.newPage({ baseURL, userAgent: 'MSIE', serviceWorkers: 'block' });
  const warning = page.getByRole('alertdialog');
  await page.route('**/assets/Login-*.js', (route) => warning.waitFor().then(() => route.continue()));
  await page.goto('/login');
  await expect(page.getByLabel('Password', { exact: true })).toBeAttached();
  await expect(warning).toBeFocused();

  await page.getByText('Continue anyway').click();
  await expect(warning).toBeHidden();
  await page.close();
});

test('with storage blocked the warning appears, and nothing fails behind it', async ({ page }) => {
  const errors: unknown[] = [];
  page.on('pageerror', (error) => errors.push(error.stack ?? error));
  await page.addInitScript(() => {
    function refuse(): never {
      throw new DOMException('Access is denied', 'SecurityError');
    }
    for (const name of ['localStorage', 'sessionStorage']) Object.defineProperty(window, name, { get: refuse });
    indexedDB.open = refuse;
  });
  await page.goto('/login');

  await expect(page.getByRole('alertdialog')).toBeVisible();
  await expect(page.getByLabel('Password', { exact: true })).toBeAttached();
  expect(errors).toEqual([]);
});
