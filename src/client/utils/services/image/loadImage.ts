/*
 * Turns the load events of an image element into a promise, with variants for a blob and for a
 * remote address.
 */
import { readAsDataURL } from '../../promisedFileReader.ts';

/** Takes any address. Rejects with the error event. */
export const loadImageFromDataUrl = (address: string, crossOrigin?: 'anonymous') =>
  new Promise<HTMLImageElement>((resolve, reject) => {
    const image = new Image();
    // Setting `src` starts the loading, so the mode and the handlers are in place before it.
    if (crossOrigin) image.crossOrigin = crossOrigin;
    image.onload = () => resolve(image);
    image.onerror = reject;
    image.src = address;
  });

export const loadImageFromFile = async (file: Blob) => loadImageFromDataUrl(await readAsDataURL(file));

export async function fetchRemoteImage(url: string) {
  const { width, height } = await loadImageFromDataUrl(url);
  return { url, width, height };
}
