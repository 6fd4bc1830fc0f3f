import {
  ELEMENT_DEFAULT_WIDTH,
  ELEMENT_MIN_EDITABLE_WIDTH,
  STORED_PIXELS_PER_GRID_UNIT,
} from '../elements/elementConstants.ts';

export const IMAGE_DISPLAY_NAME = 'Image';

// These sizes are in grid units.
export const IMAGE_MIN_WIDTH_GRID = 4;
export const IMAGE_SMALL_WIDTH_GRID = ELEMENT_MIN_EDITABLE_WIDTH;
export const IMAGE_PLACEHOLDER_DEFAULT_HEIGHT = 20;

// These widths are in pixels.
export const IMAGE_WIDTH_THUMB = 1;
export const IMAGE_WIDTH_REGULAR = 400;
export const IMAGE_WIDTH_LARGE = 800;
export const IMAGE_WIDTH_MAX = 1600;
export const DEFAULT_IMAGE_UPLOADER_SIZE = {
  width: ELEMENT_DEFAULT_WIDTH * STORED_PIXELS_PER_GRID_UNIT,
  height: 200,
} as const;
export const DEFAULT_PLACEHOLDER_SIZE = DEFAULT_IMAGE_UPLOADER_SIZE;

/** The sizes in which an image is stored, smallest first. */
export const IMAGE_SIZES = {
  THUMB: { name: 'thumb', width: IMAGE_WIDTH_THUMB, isDataUri: true },
  REGULAR: { name: 'regular', width: IMAGE_WIDTH_REGULAR, quality: 75 },
  LARGE: { name: 'large', width: IMAGE_WIDTH_LARGE, quality: 70 },
  HUGE: { name: 'huge', width: IMAGE_WIDTH_MAX, quality: 65 },
  ORIGINAL: { name: 'original', width: Number.POSITIVE_INFINITY, original: true },
} as const;
