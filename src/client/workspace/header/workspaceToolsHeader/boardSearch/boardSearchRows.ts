import { compact, countBy } from 'es-toolkit';
import { truncate } from 'es-toolkit/compat';
import type { BoardSearchResponse, BoardSearchResult } from '#common/api/searchApi.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getElementType, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { humanTime } from '#common/utils/humanTime.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { boardVisibleElementGraphSelector } from '../../../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../../../element/selectors/elementSelector.ts';
import type { RootState } from '../../../../store/storeTypes.ts';
import { getSortedViewableViewedBoardIds } from '../../../../user/navigationHistory/navigationHistorySelector.ts';

const MAX_PATH_LENGTH = 50;

export type BoardSearchRow = Pick<BoardSearchResult, '_id' | 'innerHits' | 'elementCounts' | 'userIds'> & {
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

/**
 * The window's own row about the board in view comes first, in place of the service's. A heading stands wherever the
 * age changes, so the top group has none.
 */
export function getStructuredSearchResults(response?: BoardSearchResponse, ownRow?: BoardSearchRow): BoardSearchRow[] {
  if (!response) return compact([ownRow]);
  const results = response.results.filter(({ _id }) => _id !== ownRow?._id);
  const ages = results
    .map((result) => result[`${response.sort}Time`])
    .map((time) => (time ? humanTime((response.timestamp - time) / SECOND, true) : 'Never viewed'));
  const rows = results.map((result, index) => ({
    ...result,
    path: getPathText(result.ancestors.map(({ title }) => title)),
    heading: (index > 0 || ownRow) && ages[index] !== ages[index - 1] ? ages[index] : undefined,
  }));
  return compact([ownRow, ...rows]);
}

/** From what the window holds of a board. */
export function getLoadedBoardRow(state: RootState, _id: string): BoardSearchRow {
  const elements = getElements(state);
  const board = elements.get(_id);
  const ancestors = getBranchElements(elements, _id).slice(1).filter(isBoard);
  const types = (boardVisibleElementGraphSelector(state)[_id] ?? []).map((id) => getElementType(elements.get(id)));
  return {
    _id,
    board,
    innerHits: [],
    elementCounts: countBy(compact(types), (type) => type),
    userIds: getPersonEntries(compact([board, ...ancestors])).flatMap(({ aclId, value }) => (value > 0 ? aclId : [])),
    path: getPathText(ancestors.map((ancestor) => getTitle(ancestor) ?? '')),
  };
}

export const getRecentBoardRows = (state: RootState): BoardSearchRow[] =>
  getSortedViewableViewedBoardIds(state)
    .filter((id) => getElements(state).has(id))
    .map((id, index) => ({ ...getLoadedBoardRow(state, id), heading: index === 0 ? 'Recently viewed' : undefined }));
