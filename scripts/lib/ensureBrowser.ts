import { existsSync } from 'node:fs';
import { locateBrowser } from '#chromium/locate.ts';
import { runBeside } from './runTool.ts';

const canInstallFromDebian = () => process.getuid?.() === 0 && existsSync('/etc/debian_version');

/** Makes sure that tests find a browser: an installed one, else Debian's package, else Playwright's download. */
export async function ensureBrowser() {
  if (!locateBrowser(process.env) && canInstallFromDebian()) {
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
