/*
 * Defines the kinds of pictures and the sizes kept for each. Some presets are shared through
 * `IMAGE_SIZES`, others are written out here, and avatar widths are twice the `AVATAR_SIZES`.
 * `chooseImageSize` takes the first stored preset that is wide enough, so it depends on the order
 * of the lists.
 */
import { IMAGE_SIZES } from '../images/imageConstants.ts';
import { AVATAR_SIZES } from '../users/userConstants.ts';

export const IMAGE_TYPES = {
  ELEMENT: 'ELEMENT',
  LINK: 'LINK',
  AVATAR: 'AVATAR',
  BOARD: 'BOARD',
  BOARD_BACKGROUND: 'BOARD_BACKGROUND',
  FILE: 'FILE',
} as const;
export type ImageType = keyof typeof IMAGE_TYPES;

/**
 * Each name is also the field under which a picture's record holds that address, so renaming one
 * would hide stored pictures.
 */
export type ImageSizeName = 'small' | 'regular' | 'large' | 'huge' | 'original';

export type ImageSizePreset = {
  name: ImageSizeName;
  width: number;
  height?: number;
  quality?: number;
  enlargeIfRequired?: boolean;
  original?: boolean;
};

/**
 * `ORIGINAL` stands last in each list that has it, so a smaller size that suffices is found before
 * it.
 */
const { REGULAR, LARGE, HUGE, ORIGINAL } = IMAGE_SIZES;

/** The sizes in which each kind of picture is stored, smallest first. */
export const IMAGE_TYPE_CONFIGS: Record<ImageType, { sizes: readonly ImageSizePreset[] }> = {
  ELEMENT: { sizes: [REGULAR, LARGE, HUGE, ORIGINAL] },
  LINK: {
    sizes: [
      { name: 'regular', width: 338, height: 190, quality: 80 },
      { name: 'large', width: 676, height: 380, quality: 60 },
    ],
  },
  AVATAR: {
    sizes: [
      { name: 'small', width: 2 * AVATAR_SIZES.SMALL, quality: 90 },
      { name: 'regular', width: 2 * AVATAR_SIZES.REGULAR, quality: 90 },
      { name: 'large', width: 2 * AVATAR_SIZES.LARGE, quality: 90 },
      ORIGINAL,
    ],
  },
  BOARD: { sizes: [{ name: 'regular', width: 144, height: 144, quality: 75, enlargeIfRequired: true }, ORIGINAL] },
  BOARD_BACKGROUND: { sizes: [ORIGINAL] },
  FILE: { sizes: [{ name: 'regular', width: 300 }, { name: 'large', width: 600 }, ORIGINAL] },
};
