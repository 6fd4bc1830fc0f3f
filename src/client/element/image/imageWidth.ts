import { clamp } from 'es-toolkit';
import { STORED_PIXELS_PER_GRID_UNIT } from '#common/elements/elementConstants.ts';
import { IMAGE_MIN_WIDTH_GRID, IMAGE_WIDTH_MAX } from '#common/images/imageConstants.ts';

/** In grid units: the width at which a picture is neither enlarged nor reduced, within the limits of an image. */
export const getNaturalWidth = (widthPx: number) =>
  clamp(
    Math.round(widthPx / STORED_PIXELS_PER_GRID_UNIT),
    IMAGE_MIN_WIDTH_GRID,
    IMAGE_WIDTH_MAX / STORED_PIXELS_PER_GRID_UNIT,
  );
