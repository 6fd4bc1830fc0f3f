import { CARD_DEFAULT_HEIGHT_GRID_UNITS } from '#common/cards/cardConstants.ts';
import {
  DEFAULT_ICON_VIEW_HEIGHT,
  DEFAULT_ICON_VIEW_WIDTH,
  ELEMENT_DEFAULT_WIDTH,
} from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import { isIconViewMode } from '#common/elements/utils/elementDisplayUtils.ts';
import { getElementType, getWidth } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';

/** In grid units: what an element is taken to cover until it has been measured. */
export function getDefaultCanvasElementSize(element: MaybeElement): Size {
  if (isIconViewMode(element)) return { width: DEFAULT_ICON_VIEW_WIDTH, height: DEFAULT_ICON_VIEW_HEIGHT };

  const { defaultWidth = ELEMENT_DEFAULT_WIDTH, estimateHeight } =
    getElementTypeDefinition(getElementType(element)) ?? {};
  const width = getWidth(element) || defaultWidth;
  const size = { width, height: CARD_DEFAULT_HEIGHT_GRID_UNITS };
  try {
    return { width, height: estimateHeight?.(element, width) || size.height };
  } catch {
    // An element whose content cannot be read gets the default size. Its own view will say so in its place.
    return size;
  }
}
