import { sortBy } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementImage, ImQVElement, MaybeElement } from '#common/elements/elementModel.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getContentField,
  getElementId,
  getImage,
  getScore,
  getSection,
  getXPosition,
  getYPosition,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isColumn, isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { toSafeHref } from '../../../components/buttons/safeHref.ts';
import { hasProgressiveImageLoaded } from '../../../components/images/progressiveImagesSingleton.ts';
import { toPictureUrl } from '../../../utils/storageUrls.ts';
import type { ImageEditorData } from './cropGeometry.ts';

/** In grid units: elements whose tops lie this close stand in one row. */
const ROW_TOLERANCE = 6;

/** The picture as it was before its first crop. */
export const getOriginalImage = (element: MaybeElement) =>
  getContentField<ElementImage>(element, 'originalImage') ?? getImage(element);

/** Nothing for an image that was never cropped. */
export const getImageEditorData = (element: MaybeElement) =>
  getContentField<ImageEditorData>(element, 'imageEditorData') ?? undefined;

/** The largest copy that this window has shown already. */
export const getLoadedImageUrl = (image: ElementImage | null | undefined) =>
  [image?.huge, image?.large, image?.regular].find((url) => url && hasProgressiveImageLoaded(url));

export const getLargestImageUrl = (image: ElementImage | null | undefined) =>
  image?.original ?? image?.large ?? image?.regular;

function getFilenameFromUrl(url: string, extension: string) {
  const name = url.split('?')[0].split('/').at(-1) || 'image';
  return name.includes('.') ? name : `${name}.${extension}`;
}

export function getImageDownload(image: ElementImage | null | undefined, mimeType = 'image/jpeg') {
  const url = toSafeHref(getLargestImageUrl(image));
  const extension = mimeType.replace(/^.*\/|[+;].*$/g, '');
  return url ? { url: toPictureUrl(url), filename: getFilenameFromUrl(url, extension) } : undefined;
}

function inReadingOrder(elements: ImQVElement[]) {
  const getTop = (element: ImQVElement) => Number(getYPosition(element) ?? 0);
  const rows: ImQVElement[][] = [];
  for (const element of sortBy(elements, [getTop])) {
    const row = rows.at(-1);
    if (row && getTop(element) - getTop(row[0]) <= ROW_TOLERANCE) row.push(element);
    else rows.push([element]);
  }
  return rows.flatMap((row) => sortBy(row, [(element) => Number(getXPosition(element) ?? 0)]));
}

/** The canvas row by row, then the inbox; the images of a column stand in its place. */
export function getOrderedImageIds(boardId: string, getChildren: (parentId: string) => ImQVElement[]) {
  const getListed = (id: string) =>
    sortBy(
      getChildren(id).filter((child) => getSection(child) === BoardSection.INBOX),
      [(child) => getScore(child) ?? 0],
    );

  return [...inReadingOrder(getChildren(boardId).filter(isElementOnCanvas)), ...getListed(boardId)]
    .flatMap((element) => (isColumn(element) ? getListed(getElementId(element) ?? '') : [element]))
    .flatMap((element) => (isImage(element) && getImage(element) ? (getElementId(element) ?? []) : []));
}
