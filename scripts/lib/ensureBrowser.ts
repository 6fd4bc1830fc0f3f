import { existsSync } from 'node:fs';
import { locateBrowser, locateHeadlessShell } from '#chromium/locate.ts';
import { runBeside } from './runTool.ts';

const DEBIANS_BROWSER = '/usr/bin/chromium';

const canInstallFromDebian = () => process.getuid?.() === 0 && existsSync('/etc/debian_version');

/**
 * Makes sure that tests find a browser: an installed one, else Debian's package, else Playwright's download. Debian's comes
 * with one that has no windows, in which the journeys take four fifths of the time.
 */
export async function ensureBrowser() {
  const browser = locateBrowser(process.env);
  const isDebians = !browser || (browser === DEBIANS_BROWSER && !process.env.QUORVINE_BROWSER);
  if (isDebians && !locateHeadlessShell(process.env) && canInstallFromDebian()) {
    await runBeside('apt-get', 'update', '-qq');
    await runBeside('apt-get', 'install', '-y', '-qq', 'chromium');
    await runBeside('apt-get', 'install', '-y', '-qq', 'chromium-headless-shell');
  }
  if (locateBrowser(process.env)) return true;
  if (!(await runBeside('playwright', 'install', 'chromium'))) return false;
  const { chromium } = await import('@playwright/test');
  process.env.QUORVINE_BROWSER = chromium.executablePath();
  return true;
}
