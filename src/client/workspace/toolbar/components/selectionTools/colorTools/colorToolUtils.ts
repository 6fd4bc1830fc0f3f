import type { List } from 'immutable';
import { ELEMENT_FEATURES } from '#client/element/feature/elementFeatureConstants.ts';
import { getIsFeatureEnabled } from '#client/element/feature/elementFeatureUtils.ts';
import { getColorCssValue } from '#client/element/utils/elementColorStyleUtils.ts';
import {
  BACKGROUND_COLORS,
  COLORS,
  COLUMN_BACKGROUND_COLORS,
  type ColorPreset,
  DEFAULT_BOARD_AND_LINE_CUSTOM_COLOR,
  DEFAULT_CUSTOM_COLOR,
  ICON_VIEW_COLORS,
  SKETCH_BACKGROUND_COLORS,
} from '#common/colors/colorConstants.ts';
import { getBackgroundPredefinedColorMapForType } from '#common/colors/colorPresetsUtil.ts';
import { getColorDefaultHexValue, getColorToPersist } from '#common/colors/elementColorFormatUtil.ts';
import { isCommentPin } from '#common/comments/commentDisplayUtils.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import {
  getBackground,
  getColor,
  getElementType,
  getSecondaryColor,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike, isCard, isColumn, isLine, isSketch } from '#common/elements/utils/elementTypeUtils.ts';

type Selection = List<ImQVElement> | undefined;

export const COLORS_ARRAY: readonly ColorPreset[] = Object.values(COLORS);
export const BACKGROUND_COLORS_ARRAY: readonly ColorPreset[] = Object.values(BACKGROUND_COLORS);
export const SKETCH_BACKGROUND_COLORS_ARRAY: readonly ColorPreset[] = Object.values(SKETCH_BACKGROUND_COLORS);
export const COLUMN_BACKGROUND_COLORS_ARRAY: readonly ColorPreset[] = Object.values(COLUMN_BACKGROUND_COLORS);

const TYPES_WITHOUT_COLOR_BAR = new Set<ElementType | undefined>([
  ElementType.ANNOTATION_TYPE,
  ElementType.LINE_TYPE,
  ElementType.COLOR_SWATCH_TYPE,
  ElementType.TABLE_TYPE,
]);

/** Whether every element has that colour, or none has any where it is the choice of no colour. */
export function getIsColorActive(selection: Iterable<ImQVElement>, color?: ColorPreset | string | null) {
  const stored = getColorToPersist(color);
  return [...selection].every((element) => (getColor(element) || null) === stored);
}

export const getSelectedElementType = (selection: Selection) => getElementType(selection?.first());
export const getFirstSelectedColor = (selection: Selection) => getColor(selection?.first());
export const getFirstSelectedSecondaryColor = (selection: Selection) => getSecondaryColor(selection?.first());

export function getFirstSelectedBackgroundColor(selection: Selection) {
  const first = selection?.first();
  const isTransparent = getIsFeatureEnabled(ELEMENT_FEATURES.TRANSPARENT, first);
  return isTransparent ? BACKGROUND_COLORS.TRANSPARENT.name : getBackground(first)?.color;
}

export const getSelectedElementColorStatusClass = (selection: Selection) =>
  isCommentPin(selection?.first()) ? 'collapsed' : null;

/** Whether the first element shows its colour as a strip along its top. */
function getSupportColorBar(selection: Selection) {
  const first = selection?.first();
  return !TYPES_WITHOUT_COLOR_BAR.has(getElementType(first)) && !isIconViewLike(first) && !isCommentPin(first);
}

const getSupportBackgroundColor = (selection: List<ImQVElement>) =>
  !selection.isEmpty() && selection.every((element) => isCard(element) || isSketch(element) || isColumn(element));

/** Where the custom colour chooser starts. */
export function getInitialColor(selection: Selection) {
  const first = selection?.first();
  const fallback = isBoardLike(first) || isLine(first) ? DEFAULT_BOARD_AND_LINE_CUSTOM_COLOR : DEFAULT_CUSTOM_COLOR;
  return getColorDefaultHexValue(getColor(first)) ?? fallback;
}

/** A tile shows a preset in its deep form. */
export const getShownColorTable = (elementType?: ElementType) => (isBoardLike(elementType) ? ICON_VIEW_COLORS : COLORS);

export type ColorToolSelection = ReturnType<typeof getColorToolSelection>;

/** What the colour tools show of a selection. The colours are CSS values. */
export function getColorToolSelection(selection: List<ImQVElement>) {
  const elementType = getSelectedElementType(selection);
  const backgroundName = getFirstSelectedBackgroundColor(selection);

  return {
    elementType,
    supportColorBar: getSupportColorBar(selection),
    supportBackgroundColor: getSupportBackgroundColor(selection),
    selectedColor: getColorCssValue(getFirstSelectedColor(selection), getShownColorTable(elementType)),
    selectedColorHex: getInitialColor(selection),
    selectedBackgroundColorName: backgroundName,
    selectedBackgroundColor: getColorCssValue(backgroundName, getBackgroundPredefinedColorMapForType(elementType)),
    selectedBackgroundColorHex: getColorDefaultHexValue(backgroundName) ?? DEFAULT_CUSTOM_COLOR,
  };
}
