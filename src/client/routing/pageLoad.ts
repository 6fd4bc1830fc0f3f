import { getClientConfig } from '../utils/getClientConfig.ts';

export const refreshPage = () => window.location.reload();

/** Starts the application anew at one of its own paths. */
export function loadPageAtPath(path: string) {
  window.location.assign(path);
  // A new fragment alone loads nothing.
  if (path.startsWith('#')) refreshPage();
}

/** Leaves the application for a route of the service that answers with a redirect. */
export const navigateWindowToApi = (route: string) =>
  window.location.assign(`${getClientConfig().apiRoot ?? ''}/api/${route}`);
