import { isElementId } from '#common/uid/idValidator.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';

/** An own address is recognised by its scheme and host, since any address can hold ours as a text. */
export function parseOwnUrl(address: string) {
  const { urlBase = '', apiRoot = '', web } = getClientConfig();
  const ownAddresses = [urlBase, apiRoot, ...(web?.alternateHosts ?? []).map((host) => `https://${host}`)];
  const url = URL.parse(address);
  return url && ownAddresses.some((own) => URL.parse(own)?.origin === url.origin) ? url : undefined;
}

/** The route of a link to one of the application's boards; nothing for any other address. */
export function getBoardRoute(address: string) {
  const url = parseOwnUrl(address);
  return url && isElementId(url.pathname.split('/')[1]) ? url.pathname + url.search + url.hash : undefined;
}
