/*
 * Tallies elements by type, or roughly as boards and cards, and adds the tallies up. The reducers
 * take the running map first and return it, so they fit `reduce`, which needs a fresh object as
 * its start. The functions after them leave their input unchanged.
 */
import { sum, sumBy } from 'es-toolkit';
import type { MaybeElement } from './elementModel.ts';
import { ElementType } from './elementTypes.ts';
import { getElementType } from './utils/elementPropertyUtils.ts';
import { isBoardLike, isContentElement } from './utils/elementTypeUtils.ts';

/** Counts by element type. */
export type ElementCountMap = Record<string, number>;
type ContentCountMap = { board?: number; card?: number };

// The next three functions add to the map that they are given.

export function mergeElementCountMaps(counts: ElementCountMap, added: ElementCountMap): ElementCountMap {
  // A type that is missing counts as 0: { CARD: 2 } with { CARD: 1, LINE: 3 } becomes { CARD: 3,
  // LINE: 3 }.
  for (const [type, count] of Object.entries(added)) counts[type] = (counts[type] ?? 0) + count;
  return counts;
}

export function reduceTypeCounts(counts: ElementCountMap, element: MaybeElement): ElementCountMap {
  const type = getElementType(element);
  if (type) counts[type] = (counts[type] ?? 0) + 1;
  return counts;
}

export function reduceContentCounts(counts: ContentCountMap, element: MaybeElement): ContentCountMap {
  // Boards are tested first, and the `else` keeps an element from counting twice.
  if (isBoardLike(element)) counts.board = (counts.board ?? 0) + 1;
  else if (isContentElement(element)) counts.card = (counts.card ?? 0) + 1;
  return counts;
}

/** Aliases are shown as boards. */
export function convertElementCountMapForRender(counts: ElementCountMap | undefined): ElementCountMap | undefined {
  if (!counts) return counts;
  // `shown` is a new object, so the merge cannot alter the caller's map: { ALIAS: 2, BOARD: 3 }
  // gives { BOARD: 5 }.
  const { [ElementType.ALIAS_TYPE]: aliases = 0, ...shown } = counts;
  return aliases > 0 ? mergeElementCountMaps(shown, { [ElementType.BOARD_TYPE]: aliases }) : shown;
}

export const getElementCountMapTotalElementCount = (counts: ElementCountMap) => sum(Object.values(counts));

export const getElementCountMapTotalContentCount = (counts: ElementCountMap) =>
  sumBy(Object.entries(counts), ([type, count]) => (isContentElement(type) ? count : 0));
