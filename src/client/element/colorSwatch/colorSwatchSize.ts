import {
  COLOR_SWATCH_DEFAULT_HEIGHT_GRID,
  COLOR_SWATCH_DEFAULT_WIDTH_GRID,
} from '#common/colorSwatches/colorSwatchesConstants.ts';
import { STORED_PIXELS_PER_GRID_UNIT } from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { estimateCaptionHeight } from '../../components/caption/estimateCaptionHeight.ts';

export const DEFAULT_SWATCH_SIZE: Size = {
  width: COLOR_SWATCH_DEFAULT_WIDTH_GRID * STORED_PIXELS_PER_GRID_UNIT,
  height: COLOR_SWATCH_DEFAULT_HEIGHT_GRID * STORED_PIXELS_PER_GRID_UNIT,
};

/** The size of the coloured rectangle, in pixels of the large grid. */
export function getSwatchSize(element: MaybeElement): Size {
  const { width = 0, height = 0 } = getMedia(element) ?? {};
  return width > 0 && height > 0 ? { width, height } : DEFAULT_SWATCH_SIZE;
}

export function getSwatchAspectRatio(element: MaybeElement) {
  const { width, height } = getSwatchSize(element);
  return width / height;
}

export const estimateSwatchHeight = (element: MaybeElement, width: number) =>
  width / getSwatchAspectRatio(element) + estimateCaptionHeight(element);
