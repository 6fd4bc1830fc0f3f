import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField, getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';

/** The height that the text cannot use. */
export const CARD_PADDING_GRID_UNITS = 3.4;

const hasAutoHeightSet = (element: MaybeElement) => !!getContentField(element, 'autoHeight');
const getMaxHeight = (element: MaybeElement) => getContentField<number>(element, 'maxHeight');
const getMinHeight = (element: MaybeElement) => getContentField<number>(element, 'minHeight');

export const getIsAutoHeight = (element: MaybeElement) =>
  hasAutoHeightSet(element) || !(getMaxHeight(element) || getMinHeight(element));

export const isHeightRestricted = (element: MaybeElement) => !hasAutoHeightSet(element) && !!getMaxHeight(element);

type SizedCard = { element: MaybeElement; gridSize: number };
type HeightStyle = { height?: number; minHeight?: number; maxHeight?: number };

export function getCardDimensionPropertiesPx({ element, gridSize }: SizedCard): HeightStyle {
  const minHeight = getMinHeight(element);
  if (minHeight) return { minHeight: minHeight * gridSize };
  const maxHeight = getMaxHeight(element);
  return maxHeight ? { maxHeight: maxHeight * gridSize } : {};
}

/** A note shows all of its text while somebody types into it. */
export function cardContainerStyle(
  props: SizedCard & { tempContainerHeight?: number; isEditingText?: boolean },
): HeightStyle | undefined {
  if (props.tempContainerHeight !== undefined) return { height: props.tempContainerHeight };
  if (getIsAutoHeight(props.element)) return undefined;

  const { minHeight, maxHeight } = getCardDimensionPropertiesPx(props);
  return { minHeight, maxHeight: props.isEditingText ? undefined : maxHeight };
}

export const getIsEditorOverThreshold = (containerHeight: number, editorHeight: number, gridSize: number) =>
  editorHeight > containerHeight - CARD_PADDING_GRID_UNITS * gridSize;

// Body text as the style sheets set it, in grid units.
const BODY_TEXT = { characterWidth: 0.72, lineHeight: 2.25, paragraphGap: 0.8, paddingX: 3.2, paddingY: 2.9 };

/** In grid units, for a note that has not been drawn yet. */
export function estimateCardHeight(element: MaybeElement, width: number) {
  const { characterWidth, lineHeight, paragraphGap, paddingX, paddingY } = BODY_TEXT;
  const charactersPerLine = Math.max(1, (width - paddingX) / characterWidth);
  const paragraphs = getEditorJsonContentLines(getTextContent(element));

  let height = paddingY - paragraphGap;
  for (const text of paragraphs.length > 0 ? paragraphs : ['']) {
    height += Math.max(1, Math.ceil(text.length / charactersPerLine)) * lineHeight + paragraphGap;
  }

  const { minHeight = 0, maxHeight = Infinity } = cardContainerStyle({ element, gridSize: 1 }) ?? {};
  return Math.min(Math.max(height, minHeight), maxHeight);
}
