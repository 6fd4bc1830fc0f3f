import { clamp } from 'es-toolkit';
import { STORED_PIXELS_PER_GRID_UNIT } from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField, getFile, getImage, getMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import { elementHasCaption } from '#common/elements/utils/elementTrashUtils.ts';
import { IMAGE_MIN_WIDTH_GRID, IMAGE_WIDTH_MAX } from '#common/images/imageConstants.ts';
import { getAspectRatio, type SizeLike } from '../../components/images/aspectRatioUtils.ts';
import type { AttachmentTransfer } from '../attachments/attachmentsReducer.ts';

/** The width in grid units at which a picture is neither enlarged nor reduced, within the limits of an image. */
export const getNaturalWidth = (widthPx: number) =>
  clamp(
    Math.round(widthPx / STORED_PIXELS_PER_GRID_UNIT),
    IMAGE_MIN_WIDTH_GRID,
    IMAGE_WIDTH_MAX / STORED_PIXELS_PER_GRID_UNIT,
  );

/** The size in pixels of the picture that is still to come. */
export const getUploadSize = (element: MaybeElement) => getContentField(element, 'uploadSize') as SizeLike | undefined;

/** The proportions that count: those of the frame, of the picture, or of the one that is still to come. */
export const getShownAspectRatio = (element: MaybeElement) =>
  getAspectRatio(getMedia(element)) ?? getAspectRatio(getImage(element)) ?? getAspectRatio(getUploadSize(element));

/** The file that stands for the picture, since windows would stand still before that. The service names it. */
export function getStandInFile(element: MaybeElement) {
  const file = getImage(element)?.hasError ? getFile(element) : undefined;
  return file?.filename ? file : undefined;
}

type ImageSource = { element: MaybeElement; attachment?: AttachmentTransfer };

/** What a screen reader says of the picture: its file's name, unless a caption speaks for it. */
export function getImageDescription(element: MaybeElement) {
  const name = getContentField(element, 'uploadFilename');
  return typeof name === 'string' && !elementHasCaption(element) ? name : '';
}

/** The stored picture, or that of an upload. */
export const getHasImageToShow = ({ element, attachment }: ImageSource) =>
  Boolean(getImage(element) || attachment?.data);

/** Whether parts of the picture are transparent. Until it is stored, the file that is being sent tells. */
export const getIsTransparent = ({ element, attachment }: ImageSource) =>
  Boolean((getImage(element) ?? attachment?.data)?.transparent);
