import { sumBy } from 'es-toolkit';
import type { ElementLike } from '../elements/elementModel.ts';
import { getFile, getImage } from '../elements/utils/elementPropertyUtils.ts';
import { isImage } from '../elements/utils/elementTypeUtils.ts';

const LARGE_ARCHIVE_MEGABYTES = 50;

export const getMediaUrl = (element: ElementLike) =>
  isImage(element) ? (getImage(element)?.original ?? getImage(element)?.regular) : getFile(element)?.url;

/** Large archives are mailed, and those whose size only fetching will tell. Window and service both go by this rule. */
export function isArchiveMailed(media: readonly ElementLike[]) {
  const bytes = sumBy(media.filter(getMediaUrl), (element) => getFile(element)?.size ?? Number.NaN);
  return Number.isNaN(bytes) || Math.round(bytes / 1e5) / 10 > LARGE_ARCHIVE_MEGABYTES;
}
