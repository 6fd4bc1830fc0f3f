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

/** A damaged picture shows as far as it goes, which only the window's thread can draw. */
async function drawPreview(image: HTMLImageElement, width: number) {
  const imageDataUri = drawResizedImageToCanvasContext(image, width);
  return { imageDataUri, transparent: getImageHasTransparency(await loadImageFromDataUrl(imageDataUri)) };
}

async function getImageFileData(file: File): Promise<ImageFileData> {
  const address = URL.createObjectURL(file);
  try {
    const image = await loadImageFromDataUrl(address);
    const width = Math.min(image.width, IMAGE_WIDTH_LARGE);
    const { imageDataUri, transparent } = await copyPicture({ file, width, type: MimeType.PNG }).then(
      async ({ copy, ...facts }) => ({ ...facts, imageDataUri: await readAsDataURL(copy) }),
      () => drawPreview(image, width),
    );
    const size = { width: image.width, height: image.height };
    return { file, imageDataUri, size, transparent: transparent && TYPES_WITH_ALPHA.has(file.type) };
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
