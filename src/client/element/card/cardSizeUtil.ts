import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField, getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';

/** The height that the text cannot use. */
const CARD_PADDING_GRID_UNITS = 3.4;

/** The height of one line of text, in grid units. */
export const CARD_MIN_HEIGHT = 5;

/** A note that is dragged to within this many grid units of the end of its text follows its text again. */
const AUTO_HEIGHT_TOLERANCE = 1.5;

export const NO_HEIGHT_LIMITS = { autoHeight: null, minHeight: null, maxHeight: null };

/** What a resize saves: a note taller than its text keeps the room, a shorter one cuts the text off. Grid units. */
export function getHeightChanges(height: number, textHeight: number) {
  if (Math.abs(height - textHeight) <= AUTO_HEIGHT_TOLERANCE) return NO_HEIGHT_LIMITS;
  return { ...NO_HEIGHT_LIMITS, [height > textHeight ? 'minHeight' : 'maxHeight']: height };
}

const hasAutoHeightSet = (element: MaybeElement) => !!getContentField(element, 'autoHeight');
const getMaxHeight = (element: MaybeElement) => getContentField<number>(element, 'maxHeight');
const getMinHeight = (element: MaybeElement) => getContentField<number>(element, 'minHeight');

const getIsAutoHeight = (element: MaybeElement) =>
  hasAutoHeightSet(element) || !(getMaxHeight(element) || getMinHeight(element));

export const isHeightRestricted = (element: MaybeElement) => !hasAutoHeightSet(element) && !!getMaxHeight(element);

type SizedCard = { element: MaybeElement; gridSize: number };
type HeightStyle = { height?: number; minHeight?: number; maxHeight?: number };

function getCardDimensionPropertiesPx({ element, gridSize }: SizedCard): HeightStyle {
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

/** How far the text reaches beyond the note, in pixels. Negative while there is room left. */
const getEditorOverflowDistance = (containerHeight: number, editorHeight: number, gridSize: number) =>
  editorHeight - (containerHeight - CARD_PADDING_GRID_UNITS * gridSize);

export const getIsEditorOverThreshold = (containerHeight: number, editorHeight: number, gridSize: number) =>
  getEditorOverflowDistance(containerHeight, editorHeight, gridSize) > 0;

// Body text as the style sheets set it, in grid units.
const BODY_TEXT = { characterWidth: 0.72, lineHeight: 2.25, paragraphGap: 0.8, paddingX: 3.2, paddingY: 2.9 };

/** The height in grid units of a note that has not been drawn yet. */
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
