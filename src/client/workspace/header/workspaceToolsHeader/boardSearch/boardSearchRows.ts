import { truncate } from 'es-toolkit/compat';
import type { BoardSearchResponse, BoardSearchResult } from '#common/api/searchApi.ts';
import type { ImQVElementMap, MaybeElement } from '#common/elements/elementModel.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { humanTime } from '#common/utils/humanTime.ts';
import { SECOND } from '#common/utils/timeUtil.ts';

const MAX_PATH_LENGTH = 50;

export type BoardSearchRow = Pick<BoardSearchResult, '_id' | 'innerHits' | 'elementCounts'> & {
  board: MaybeElement;
  path: string;
  /** Stands above the row. */
  heading?: string;
};

/** Takes the titles nearest first and reads from the top down; what does not fit is cut off the top. */
function getPathText([nearest, ...above]: string[]) {
  if (nearest === undefined) return '';
  const parts = [truncate(nearest, { length: MAX_PATH_LENGTH, separator: ' ' })];
  for (const title of above) {
    const fits = parts.join(' / ').length + title.length <= MAX_PATH_LENGTH;
    parts.unshift(fits ? title : '...');
    if (!fits) break;
  }
  return parts.join(' / ');
}

/** A heading stands wherever the age changes, so the top group has none. */
export function getStructuredSearchResults({ results, sort, timestamp }: BoardSearchResponse): BoardSearchRow[] {
  const ages = results
    .map((result) => result[`${sort}Time`])
    .map((time) => (time ? humanTime((timestamp - time) / SECOND, true) : 'Never viewed'));

  return results.map((result, index) => ({
    ...result,
    path: getPathText(result.ancestors.map(({ title }) => title)),
    heading: index > 0 && ages[index] !== ages[index - 1] ? ages[index] : undefined,
  }));
}

export const getRecentBoardRows = (elements: ImQVElementMap, boardIds: Iterable<string>): BoardSearchRow[] =>
  [...boardIds]
    .filter((id) => elements.has(id))
    .map((_id, index) => {
      const ancestors = getBranchElements(elements, _id).slice(1).filter(isBoard);
      return {
        _id,
        board: elements.get(_id),
        innerHits: [],
        elementCounts: {},
        path: getPathText(ancestors.map((ancestor) => getTitle(ancestor) ?? '')),
        heading: index === 0 ? 'Recently viewed' : undefined,
      };
    });
