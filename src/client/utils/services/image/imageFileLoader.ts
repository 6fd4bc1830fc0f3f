import { limitAsync } from 'es-toolkit';
import { IMAGE_WIDTH_LARGE } from '#common/images/imageConstants.ts';
import { MimeType } from '#common/media/mimeTypeConstants.ts';
import { readAsDataURL } from '../../promisedFileReader.ts';
import { copyPicture } from './copyPicture.ts';
import { drawResizedImageToCanvasContext, getImageHasTransparency } from './imageCanvas.ts';
import { getImageDataUriDimensions, type ImageSize } from './imageDimensions.ts';
import { loadImageFromDataUrl } from './loadImage.ts';

/** `size` is that of the file, `imageDataUri` a copy small enough to show at once. */
export type ImageFileData = { file: File; imageDataUri: string; size: ImageSize; transparent: boolean };

const TYPES_WITH_ALPHA = new Set(['image/png', 'image/gif', 'image/webp', 'image/avif']);

async function getSVGImageData(file: File): Promise<ImageFileData> {
  const imageDataUri = await readAsDataURL(file);
  const { size } = await getImageDataUriDimensions(imageDataUri, file.type);
  return { file, imageDataUri, size, transparent: true };
}

const loadImageFromBlob = (blob: Blob) => {
  const address = URL.createObjectURL(blob);
  return loadImageFromDataUrl(address).finally(() => URL.revokeObjectURL(address));
};

/** In bytes. Nearly all pictures tell their size within these, and a photo is ten to a hundred times as long. */
const HEAD_LENGTH = 256_000;

/** Rejects for a file that is no picture. */
export async function getImageFileSize(file: File): Promise<ImageSize> {
  if (file.type === MimeType.SVG) return (await getSVGImageData(file)).size;
  const head = file.slice(0, HEAD_LENGTH, file.type);
  const { width, height } = await loadImageFromBlob(head).catch(() => loadImageFromBlob(file));
  return { width, height };
}

/** A damaged picture shows as far as it goes, which only the window's thread can draw. */
async function drawPreview(file: File, width: number) {
  const imageDataUri = drawResizedImageToCanvasContext(await loadImageFromBlob(file), width);
  return { imageDataUri, transparent: getImageHasTransparency(await loadImageFromDataUrl(imageDataUri)) };
}

async function getImageFileData(file: File): Promise<ImageFileData> {
  const size = await getImageFileSize(file);
  const width = Math.min(size.width, IMAGE_WIDTH_LARGE);
  const { imageDataUri, transparent } = await copyPicture({ file, width, type: MimeType.PNG }).then(
    async ({ copy, ...facts }) => ({ ...facts, imageDataUri: await readAsDataURL(copy) }),
    () => drawPreview(file, width),
  );
  return { file, imageDataUri, size, transparent: transparent && TYPES_WITH_ALPHA.has(file.type) };
}

/** A few files at a time are read, and the first are soon seen. */
export const imageFileLoader = limitAsync(
  (file: File) => (file.type === MimeType.SVG ? getSVGImageData(file) : getImageFileData(file)),
  3,
);
