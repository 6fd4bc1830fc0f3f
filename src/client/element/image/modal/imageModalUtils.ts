import { sortBy } from 'es-toolkit';
import { toSafeHref } from '#client/components/buttons/safeHref.ts';
import { toPictureUrl } from '#client/utils/storageUrls.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementImage, ImQVElement, MaybeElement } from '#common/elements/elementModel.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getElementId,
  getElementIds,
  getImage,
  getScore,
  getSection,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isColumn, isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { inReadingOrder } from '#common/elements/utils/readingOrder.ts';
import { getDownloadName } from '#common/files/downloadName.ts';

export const getLargestImageUrl = (image: ElementImage | null | undefined) =>
  image?.original ?? image?.large ?? image?.regular;

export function getPictureUrl(image: ElementImage | null | undefined) {
  const url = toSafeHref(getLargestImageUrl(image));
  return url && toPictureUrl(url);
}

export function getImageDownload(element: MaybeElement, image = getImage(element)) {
  const stored = getLargestImageUrl(image) ?? '';
  const url = getPictureUrl(image);
  return url ? { url, filename: getDownloadName(element, stored) } : undefined;
}

/** The ids of the images: the canvas row by row, then the inbox. Those of a column stand in its place. */
export function getOrderedImageIds(boardId: string, getChildren: (parentId: string) => ImQVElement[]) {
  const getListed = (id: string) =>
    sortBy(
      getChildren(id).filter((child) => getSection(child) === BoardSection.INBOX),
      [(child) => getScore(child) ?? 0],
    );

  const onBoard = [...inReadingOrder(getChildren(boardId).filter(isElementOnCanvas)), ...getListed(boardId)];
  const shown = onBoard.flatMap((element) => (isColumn(element) ? getListed(getElementId(element) ?? '') : element));
  return getElementIds(shown.filter(isImage));
}
