import { existsSync } from 'node:fs';
import { locateBrowser } from '#chromium/locate.ts';
import { runTool, tryTool } from './runTool.ts';

const canInstallFromDebian = () => process.getuid?.() === 0 && existsSync('/etc/debian_version');

/** Makes sure that tests find a browser: an installed one, else Debian's package, else Playwright's download. */
export async function ensureBrowser() {
  if (!locateBrowser(process.env) && canInstallFromDebian()) {
    tryTool('apt-get', 'update', '-qq');
    tryTool('apt-get', 'install', '-y', '-qq', 'chromium');
  }
  if (locateBrowser(process.env)) return;
  runTool('playwright', 'install', 'chromium');
  const { chromium } = await import('@playwright/test');
  process.env.QUORVINE_BROWSER = chromium.executablePath();
}
