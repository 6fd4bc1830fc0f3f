import { IMAGE_WIDTH_LARGE } from '#common/images/imageConstants.ts';
import { MimeType } from '#common/media/mimeTypeConstants.ts';
import { readAsDataURL } from '../../promisedFileReader.ts';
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

async function getImageFileData(file: File): Promise<ImageFileData> {
  const address = URL.createObjectURL(file);
  try {
    const image = await loadImageFromDataUrl(address);
    const imageDataUri = drawResizedImageToCanvasContext(image, Math.min(image.width, IMAGE_WIDTH_LARGE));
    const transparent =
      TYPES_WITH_ALPHA.has(file.type) && getImageHasTransparency(await loadImageFromDataUrl(imageDataUri));
    return { file, imageDataUri, size: { width: image.width, height: image.height }, transparent };
  } finally {
    URL.revokeObjectURL(address);
  }
}

export const imageFileLoader = (file: File) =>
  file.type === MimeType.SVG ? getSVGImageData(file) : getImageFileData(file);

/** Rejects for a file that is no picture. */
export async function getImageFileSize(file: File): Promise<ImageSize> {
  if (file.type === MimeType.SVG) return (await getSVGImageData(file)).size;
  const address = URL.createObjectURL(file);
  const { width, height } = await loadImageFromDataUrl(address).finally(() => URL.revokeObjectURL(address));
  return { width, height };
}
