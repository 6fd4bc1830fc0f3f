import { isPageRefreshing, refreshPage } from './pageLoad.ts';

let isChecking = false;

/** Whether the service has got another build since this page was loaded. The files of this one are gone then. */
export async function isPageOutdated() {
  const script = document.querySelector('script[type=module][src]')?.getAttribute('src');
  if (!script) return false;
  const response = await fetch('/', { cache: 'no-store' });
  return response.ok && !(await response.text()).includes(`"${script}"`);
}

/**
 * Reloads a page that is older than the service's build. What is unsaved outlasts that. Several pieces of code can be
 * missing at once, and whoever calls the reload off is not asked again for each.
 */
export async function reloadIfOutdated() {
  if (isChecking || isPageRefreshing()) return;
  isChecking = true;
  if (await isPageOutdated().catch(() => false)) refreshPage();
  isChecking = false;
}

/** The event is the bundler's, for code that is fetched late and cannot be had. */
export const reloadWhenCodeIsGone = () => window.addEventListener('vite:preloadError', reloadIfOutdated);
