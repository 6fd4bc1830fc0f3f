import type { LocationQuery } from '../routing/locationUtils.ts';
import { ROUTE_QUERY_KEYS } from '../routing/routingConstants.ts';

// Browsers read "//", "/\" and both with a tab or line break between as the start of another host.
const APPLICATION_PATH = /^\/(?!\/)[^\\\t\r\n]*$/;

export const isRedirectUrl = (url: string | undefined): url is string => !!url && APPLICATION_PATH.test(url);

/** The address to go back to after signing in. Anybody can write a link, so only a path of this application counts. */
export function getReturnUrl(query: LocationQuery): string | undefined {
  const url = query[ROUTE_QUERY_KEYS.FROM];
  return isRedirectUrl(url) ? url : undefined;
}
