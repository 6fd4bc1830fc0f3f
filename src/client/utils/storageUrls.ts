import { SAFE_MEDIA_ROUTE } from '#common/api/attachmentsApi.ts';
import { relocateStoredFileUrl } from '#common/files/storedFileUrls.ts';
import { isThumb } from '#common/media/isThumb.ts';
import { getClientConfig } from './getClientConfig.ts';

/** A stored file under the name by which this window reaches the service. Nothing for any other address. */
export const toStorageUrl = (url: unknown) => relocateStoredFileUrl(url, getClientConfig().aws?.s3MediaStorageUrl);

/** An address that the service has given for a transfer, as this window reaches it. */
export const toTransferUrl = (address: string) =>
  address.replace(/^https?:\/\/[^/]+/, getClientConfig().aws?.s3MediaStorageUrl ?? '$&');

/** A stored file under the name by which others reach the service, for a link that is passed on. */
export const toSharedStorageUrl = (url: string) =>
  relocateStoredFileUrl(url, getClientConfig().filesUrlBase) ?? new URL(url, location.href).href;

/** Where the address leads, if to another web server. To browsers, more than "//" stands before the name of one. */
function findForeignUrl(url: string, apiRoot: string) {
  const { protocol = '', origin, href } = URL.parse(url, apiRoot) ?? {};
  return /^https?:$/.test(protocol) && origin !== new URL(apiRoot).origin ? href : undefined;
}

/** The address to load a picture from. One from elsewhere goes through the service, so its host learns of no viewer. */
export function toPictureUrl(url: string) {
  if (URL.parse(url)?.protocol === 'data:') return isThumb(url) ? url : 'data:,';
  const { apiRoot } = getClientConfig();
  const foreign = apiRoot && findForeignUrl(url, apiRoot);
  return toStorageUrl(url) ?? (foreign ? `${apiRoot}/api/${SAFE_MEDIA_ROUTE}?url=${encodeURIComponent(foreign)}` : url);
}
