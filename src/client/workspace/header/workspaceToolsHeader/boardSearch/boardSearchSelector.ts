import { compact, countBy } from 'es-toolkit';
import { boardVisibleElementGraphSelector } from '#client/element/selectors/elementGraphSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getSortedViewableViewedBoardIds } from '#client/user/navigationHistory/navigationHistorySelector.ts';
import type { BoardSearchResult } from '#common/api/searchApi.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getElementId, getElementType, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { toPlainValue } from '#common/utils/immutableHelper.ts';
import { type BoardSearchListItem, toDateItem, toEntryItem } from './boardSearchListItems.ts';

/** A result that is made from what the window holds of a board. */
export function getLoadedBoardResult(state: RootState, _id: string): BoardSearchResult {
  const elements = getElements(state);
  const board = elements.get(_id);
  const ancestors = getBranchElements(elements, _id).slice(1).filter(isBoard);
  const types = (boardVisibleElementGraphSelector(state)[_id] ?? []).map((id) => getElementType(elements.get(id)));
  return {
    _id,
    board: toPlainValue(board) as BoardSearchResult['board'],
    innerHits: [],
    elementCounts: countBy(compact(types), (type) => type),
    ancestors: ancestors.map((ancestor) => ({ _id: getElementId(ancestor) ?? '', title: getTitle(ancestor) ?? '' })),
    viewedTime: 0,
    modifiedTime: 0,
    score: 0,
    userIds: getPersonEntries(compact([board, ...ancestors])).flatMap(({ aclId, value }) => (value > 0 ? aclId : [])),
  };
}

export function recentBoardResultsSelector(state: RootState): BoardSearchListItem[] {
  const boardIds = getSortedViewableViewedBoardIds(state).filter((id) => getElements(state).has(id));
  if (boardIds.length === 0) return [];
  return [
    toDateItem('recent', 'Recently viewed'),
    ...boardIds.map((id) => toEntryItem(getLoadedBoardResult(state, id))),
  ];
}
