import { compact } from 'es-toolkit';
import { prop } from '../utils/immutableHelper.ts';
import { IMAGE_TYPE_CONFIGS, type ImageSizeName, type ImageType } from './mediaConstants.ts';

/** The record of a stored picture, plain or persistent: its size and one address for each stored size. */
export type ImageDetails = object;

export const buildImageUrl = (sizeName: ImageSizeName, imageDetails: ImageDetails | null | undefined) =>
  prop<string>(sizeName, imageDetails) || undefined;

/** The addresses of all stored sizes of a picture, the largest first. */
export const getImageUrls = (imageDetails: ImageDetails, imageType: ImageType) =>
  compact(IMAGE_TYPE_CONFIGS[imageType].sizes.map(({ name }) => buildImageUrl(name, imageDetails))).reverse();

/** The smallest stored size that fills the box, else the largest. An unbounded height asks for nothing. */
export function chooseImageSize(
  widthPx: number,
  heightPx: number | undefined,
  imageDetails: ImageDetails,
  imageType: ImageType,
): ImageSizeName {
  const aspectRatio = Number(prop('width', imageDetails)) / Number(prop('height', imageDetails));
  const widthForHeight = Number(heightPx) * aspectRatio;
  const neededWidth = Math.max(widthPx, Number.isFinite(widthForHeight) ? widthForHeight : 0);

  const stored = IMAGE_TYPE_CONFIGS[imageType].sizes.filter(({ name }) => buildImageUrl(name, imageDetails));
  return (stored.find(({ width }) => width >= neededWidth) ?? stored.at(-1))?.name ?? 'original';
}
