import type { ElementLike } from '#common/elements/elementModel.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';
import { calculatedTables } from '#common/table/calculatedTables.ts';
import { getTableContent } from '#common/table/tableCellDataPropertyUtils.ts';

/** Results of formulas and formatted numbers, of a table that has been drawn. */
function getShownCellTexts(element: ElementLike) {
  const data = getTableContent(element)?.data;
  return (data && calculatedTables.get(data)?.cells.flatMap((cells) => cells.map(({ text }) => text))) ?? [];
}

/** A match never runs across two paragraphs. Pass a clone as it is drawn, with its original's type and content. */
export const elementContainsSearchQuery =
  ({ queryRegEx }: { queryRegEx: RegExp }) =>
  (element: ElementLike) =>
    [...getSearchableTexts(element), ...getShownCellTexts(element)].some((line) => queryRegEx.test(line));
