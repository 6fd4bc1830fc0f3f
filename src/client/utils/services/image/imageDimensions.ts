/*
 * Finds the size of an image given as a data address. An SVG is measured from the text of its
 * opening tag, and everything else, or an SVG that yields no size, is loaded as an image. Only in
 * that second case does the result carry `img`.
 */
import { logger } from '#client/logger/logger.ts';
import { MimeType } from '#common/media/mimeTypeConstants.ts';
import { loadImageFromDataUrl } from './loadImage.ts';

export type ImageSize = { width: number; height: number };

function readSvgSize(svg: string): ImageSize | undefined {
  const tag = svg.match(/<svg[^>]*/)?.[0] ?? '';
  // The leading blank keeps "stroke-width" out. A percentage says nothing about the picture's own size.
  const readLength = (name: string) => Number(tag.match(new RegExp(`\\s${name} *= *"?(\\d+)(?![\\d.]*%)`))?.[1]);
  const size = { width: readLength('width'), height: readLength('height') };
  // Both lengths are needed. If either is missing (NaN) or 0, the view box decides: "0 0 24 16"
  // gives 24 by 16.
  if (size.width && size.height) return size;

  const viewBox = tag.match(/viewBox *= *"([\d ,.]+)"/)?.[1];
  const [, , width, height] = viewBox?.match(/[\d.]+/g)?.map(Number) ?? [];
  return width && height ? { width, height } : undefined;
}

function getSvgImageDimensions(dataUri: string) {
  try {
    // Expects base64 after the last comma. Text that `atob` refuses is logged, and the caller then
    // loads the image instead.
    return readSvgSize(atob(dataUri.slice(dataUri.lastIndexOf(',') + 1)));
  } catch (error) {
    logger.info('error parsing svg dimensions', error);
    return undefined;
  }
}

export async function getImageDataUriDimensions(
  address: string,
  mimeType: string,
): Promise<{ size: ImageSize; img?: HTMLImageElement }> {
  const size = mimeType === MimeType.SVG && getSvgImageDimensions(address);
  if (size) return { size };
  const img = await loadImageFromDataUrl(address);
  return { img, size: { width: img.width, height: img.height } };
}
