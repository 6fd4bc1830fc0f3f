import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardIdFromState } from '../../currentBoard/currentBoardIdSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from '../../utils/services/http/asyncResource/asyncResourceSelector.ts';
import { getCurrentUserQuickNotesRootId, getCurrentUserRootBoardId } from '../currentUserSelector.ts';

export const getNavigationHistory = (state: RootState) => state.get('app').get('navigationHistory');

/** Most recent first. */
export const getSortedViewedBoardIds = createShallowSelector(getNavigationHistory, (history) =>
  [...history].sort(([, a], [, b]) => b - a).map(([boardId]) => boardId),
);

export const getSortedViewableViewedBoardIds = createShallowSelector(
  getSortedViewedBoardIds,
  getElements,
  (boardIds, elements) => boardIds.filter((boardId) => !isElementInTrash(elements, boardId)),
);

export function getPreviousViewedBoardId(state: RootState): string | null {
  const [latest, beforeLatest] = getSortedViewedBoardIds(state);
  if (!latest || !beforeLatest) return null;
  return latest === getCurrentBoardIdFromState(state) ? beforeLatest : latest;
}

/** Where to go from a board that failed to load. Two failed boards would lead to each other for ever, so then: home. */
export function getBoardIdAfterFailure(state: RootState): string | undefined {
  const boardId = getPreviousViewedBoardId(state);
  const isBoard = boardId && boardId !== getCurrentUserQuickNotesRootId(state);
  if (isBoard && !getAsyncResourceEntityState(state, AsyncResourceType.boards, boardId)?.hasError) return boardId;
  return getCurrentUserRootBoardId(state);
}
