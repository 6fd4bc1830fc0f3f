import { clamp } from 'es-toolkit';
import { STORED_PIXELS_PER_GRID_UNIT } from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { IMAGE_MIN_WIDTH_GRID, IMAGE_WIDTH_MAX } from '#common/images/imageConstants.ts';
import type { AttachmentTransfer } from '../attachments/attachmentsReducer.ts';

/** In grid units: the width at which a picture is neither enlarged nor reduced, within the limits of an image. */
export const getNaturalWidth = (widthPx: number) =>
  clamp(
    Math.round(widthPx / STORED_PIXELS_PER_GRID_UNIT),
    IMAGE_MIN_WIDTH_GRID,
    IMAGE_WIDTH_MAX / STORED_PIXELS_PER_GRID_UNIT,
  );

type ImageSource = { element: MaybeElement; attachment?: AttachmentTransfer };

/** The stored picture, or that of an upload. */
export const getHasImageToShow = ({ element, attachment }: ImageSource) =>
  Boolean(getImage(element) || attachment?.data);
