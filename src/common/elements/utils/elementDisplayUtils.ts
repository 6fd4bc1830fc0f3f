import { MEDIA_TYPES } from '../../links/richMediaConstants.ts';
import { ELEMENT_DISPLAY_MODES, type ElementDisplayMode } from '../elementConstants.ts';
import type { MaybeElement } from '../elementModel.ts';
import { getDisplayMode, getImage, getMediaType, getShowMedia } from './elementPropertyUtils.ts';
import { isBoardLike, isDocument, isFile, isLink } from './elementTypeUtils.ts';

export const isDisplayMode = (mode: ElementDisplayMode, element: MaybeElement) => getDisplayMode(element) === mode;

export const isIconViewMode = (element: MaybeElement) => isDisplayMode(ELEMENT_DISPLAY_MODES.ICON_VIEW, element);
export const isIconViewLike = (element: MaybeElement) => isBoardLike(element) || isIconViewMode(element);
export const isDocumentInIconView = (element: MaybeElement) => isDocument(element) && isIconViewMode(element);

export function isMediaImageShowing(element: MaybeElement): boolean {
  const image = getImage(element);
  if (!getShowMedia(element) || !(image?.regular || image?.original)) return false;
  return isFile(element) || (isLink(element) && getMediaType(element) !== MEDIA_TYPES.RICH);
}
