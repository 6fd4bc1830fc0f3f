import { delay } from '#common/utils/lib/delay.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { isInTextField } from '../utils/keyboard/keyBindings.ts';
import { isPageRefreshing, refreshPage } from './pageLoad.ts';

let isChecking = false;

/** Whether the service has got another build since this page was loaded. The files of this one are gone then. */
export async function isPageOutdated() {
  const script = document.querySelector('script[type=module][src]')?.getAttribute('src');
  if (!script) return false;
  const response = await fetch('/', { cache: 'no-store' });
  return response.ok && !(await response.text()).includes(`"${script}"`);
}

/** A text keeps its editor for as long as somebody writes in it, and a drag or a stroke comes to its end. */
async function waitForRest() {
  while (isInTextField(document.activeElement) || document.querySelector(':active')) await delay(SECOND);
}

/**
 * Reloads a page that is older than the service's build, but not under somebody at work. What is unsaved outlasts that.
 * Several pieces of code can be missing at once, and whoever calls the reload off is not asked again for each.
 */
async function reloadIfOutdated() {
  if (isChecking || isPageRefreshing()) return;
  isChecking = true;
  if (await isPageOutdated().catch(() => false)) {
    await waitForRest();
    refreshPage();
  }
  isChecking = false;
}

/** The event is the bundler's, for code that is fetched late and cannot be had. */
export const reloadWhenCodeIsGone = () => window.addEventListener('vite:preloadError', reloadIfOutdated);
