import { sumBy } from 'es-toolkit';
import { logger } from '#client/logger/logger.ts';
import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTable } from '#common/elements/utils/elementTypeUtils.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';
import { calculatedTables } from '#common/table/calculatedTables.ts';
import { readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { fold } from '#common/utils/foldText.ts';
import { getQueryRegex, QueryMatchMode } from '#common/utils/getQueryRegex.ts';

/** A text for each row, with results of formulas and formatted numbers, of a table that has been drawn. */
function getShownRowTexts(element: ElementLike) {
  const rows = isTable(element) ? calculatedTables.get(readTable(element).data)?.cells : undefined;
  return rows?.map((cells) => cells.map(({ text }) => text).join('\t')) ?? [];
}

export type CommentsByThread = Partial<Record<string, CommentRecord[]>>;

const readShownTexts = (element: ElementLike, threads: CommentsByThread) => [
  // A table's shown cells come before the cells as typed, because an excerpt shows the first text that matches.
  ...getShownRowTexts(element),
  ...getSearchableTexts(element),
  ...(threads[getElementId(element) ?? ''] ?? []).flatMap(({ text }) => getEditorJsonContentLines(text)),
];

/**
 * The shown texts of an element; a clone is passed as it is drawn, with its original's type and content. Content is
 * stored as clients send it: one malformed element must not end the search of its whole board.
 */
export function getShownTexts(element: ElementLike, threads: CommentsByThread = {}) {
  try {
    return readShownTexts(element, threads);
  } catch (error) {
    logger.warn('An element is left out of the search', getElementId(element), error);
    return [];
  }
}

/** A match never runs across two paragraphs. */
export const elementContainsSearchQuery =
  ({ queryRegEx, threads }: { queryRegEx: RegExp; threads?: CommentsByThread }) =>
  (element: ElementLike) =>
    getShownTexts(element, threads).some((line) => queryRegEx.test(fold(line)));

/** How often an element's texts have the phrase. A table's are counted once, though they are read as typed and as shown. */
export function countSearchMatches(element: ElementLike, query: string, threads?: CommentsByThread) {
  const pattern = getQueryRegex(query, QueryMatchMode.PHRASE, 'gi');
  const count = (texts: string[]) => sumBy(texts, (text) => fold(text).match(pattern)?.length ?? 0);
  const shownRows = getShownRowTexts(element);
  const inShownRows = count(shownRows);
  return Math.max(inShownRows, count(getShownTexts(element, threads)) - inShownRows);
}
