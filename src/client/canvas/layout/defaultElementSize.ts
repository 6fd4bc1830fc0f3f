import { CARD_DEFAULT_HEIGHT_GRID_UNITS } from '#common/cards/cardConstants.ts';
import {
  COLOR_SWATCH_DEFAULT_HEIGHT_GRID,
  COLOR_SWATCH_DEFAULT_WIDTH_GRID,
} from '#common/colorSwatches/colorSwatchesConstants.ts';
import { COLUMN_DEFAULT_HEIGHT_IN_GRID_UNIT } from '#common/columns/columnConstants.ts';
import {
  DEFAULT_ICON_VIEW_HEIGHT,
  DEFAULT_ICON_VIEW_WIDTH,
  ELEMENT_DEFAULT_WIDTH,
} from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isIconViewMode } from '#common/elements/utils/elementDisplayUtils.ts';
import { getElementType, getImage, getWidth } from '#common/elements/utils/elementPropertyUtils.ts';
import { IMAGE_PLACEHOLDER_DEFAULT_HEIGHT } from '#common/images/imageConstants.ts';
import { DEFAULT_LINE_HEIGHT, DEFAULT_LINE_WIDTH } from '#common/lines/lineConstants.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';

function getImageHeight(element: MaybeElement, width: number) {
  const image = getImage(element);
  return image?.width && image.height ? (width * image.height) / image.width : IMAGE_PLACEHOLDER_DEFAULT_HEIGHT;
}

/** In grid units: what an element is taken to cover until it has been measured. */
export function getDefaultCanvasElementSize(element: MaybeElement): Size {
  if (isIconViewMode(element)) return { width: DEFAULT_ICON_VIEW_WIDTH, height: DEFAULT_ICON_VIEW_HEIGHT };

  const storedWidth = getWidth(element);
  const width = storedWidth || ELEMENT_DEFAULT_WIDTH;
  const height = getElementTypeDefinition(getElementType(element))?.estimateHeight?.(element, width);
  if (height) return { width, height };

  switch (getElementType(element)) {
    case ElementType.BOARD_TYPE:
    case ElementType.ALIAS_TYPE:
    case ElementType.DOCUMENT_TYPE:
      return { width: DEFAULT_ICON_VIEW_WIDTH, height: DEFAULT_ICON_VIEW_HEIGHT };
    case ElementType.LINE_TYPE:
      return { width: DEFAULT_LINE_WIDTH, height: DEFAULT_LINE_HEIGHT };
    case ElementType.COLOR_SWATCH_TYPE:
      return { width: storedWidth || COLOR_SWATCH_DEFAULT_WIDTH_GRID, height: COLOR_SWATCH_DEFAULT_HEIGHT_GRID };
    case ElementType.IMAGE_TYPE:
      return { width, height: getImageHeight(element, width) };
    case ElementType.COLUMN_TYPE:
      return { width, height: COLUMN_DEFAULT_HEIGHT_IN_GRID_UNIT };
    default:
      return { width, height: CARD_DEFAULT_HEIGHT_GRID_UNITS };
  }
}
