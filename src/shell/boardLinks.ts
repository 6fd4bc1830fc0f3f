import { isElementId } from '#common/uid/idValidator.ts';

/** The route of a link to a board of the web application at `urlBase`; nothing for any other address. */
export function getBoardRoute(address: string, urlBase: string) {
  const url = URL.parse(address);
  if (!url || url.origin !== new URL(urlBase).origin) return undefined;
  const [, firstSegment = ''] = url.pathname.split('/');
  return isElementId(firstSegment) ? url.pathname + url.search + url.hash : undefined;
}
