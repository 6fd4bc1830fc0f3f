import { SECOND } from '#common/utils/timeUtil.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';

let isRefreshing = false;

/** While the page is loaded anew, and not closed by its user, whatever lies on the device can be left to the next one. */
export const isPageRefreshing = () => isRefreshing;

export function refreshPage() {
  isRefreshing = true;
  window.location.reload();
  // Somebody may be asked, and stay.
  setTimeout(() => {
    isRefreshing = false;
  }, 3 * SECOND);
}

/** Starts the application anew at one of its own paths. */
export function loadPageAtPath(path: string) {
  window.location.assign(path);
  // A new fragment alone loads nothing.
  if (path.startsWith('#')) refreshPage();
}

/** Leaves the application for a route of the service that answers with a redirect. */
export const navigateWindowToApi = (route: string) =>
  window.location.assign(`${getClientConfig().apiRoot ?? ''}/api/${route}`);
