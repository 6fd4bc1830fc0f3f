import { noop } from 'es-toolkit';
import { parseStoredFileUrl } from '#common/files/storedFileUrls.ts';

/** Small copies of the pictures of stored elements. The worker that stores the elements keeps them up to date. */
export const KEPT_PICTURES = 'quorvine-pictures';

/** A page that comes over plain HTTP has no such storage, and neither has the shell. */
const getCaches = (): CacheStorage | undefined => globalThis.caches;

/** Answers whether there were any. Never rejects. */
export const removeKeptPictures = async () => Boolean(await getCaches()?.delete(KEPT_PICTURES).catch(noop));

async function readPicture(url: string) {
  const path = parseStoredFileUrl(url)?.path;
  const answer = path && (await getCaches()?.match(path, { cacheName: KEPT_PICTURES }));
  return answer ? answer.blob() : undefined;
}

/** What this page has opened, by address. */
const opened = new Map<string, string>();

export const findOpenedPicture = (urls: readonly string[]) => urls.map((url) => opened.get(url)).find(Boolean);

/** Answers an address within this page for the first of the pictures that lies on this device. Never rejects. */
export async function openKeptPicture(urls: readonly string[]) {
  for (const url of urls) {
    const picture = findOpenedPicture(urls) ? undefined : await readPicture(url).catch(noop);
    if (picture) opened.set(url, URL.createObjectURL(picture));
  }
  return findOpenedPicture(urls);
}
