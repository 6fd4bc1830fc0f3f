import { compact } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { getFullPath } from '#common/dataStructures/treeUtils.ts';
import { getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike, isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { sendNewRelicPageAction } from '../../../analytics/timing/analyticsTimingService.ts';
import { getCurrentBoardId } from '../../../currentBoard/currentBoardIdSelector.ts';
import { elementsPurge } from '../../../element/actions/elementLoadActions.ts';
import { getBoardResource } from '../../../element/board/boardSelector.ts';
import {
  boardVisibleElementGraphSelector,
  parentIdMapSelector,
} from '../../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../../element/selectors/elementSelector.ts';
import { logger } from '../../../logger/logger.ts';
import { LoggerChannel } from '../../../logger/loggerConstants.ts';
import type { AppMiddlewareApi, AppThunk, RootState } from '../../../store/storeTypes.ts';
import { getCurrentUserQuickNotesRootId, getCurrentUserRootBoardId } from '../../../user/currentUserSelector.ts';
import { getSortedViewedBoardIds } from '../../../user/navigationHistory/navigationHistorySelector.ts';
import { rICThrottle } from '../../../utils/rIC.ts';
import { cachedAsyncResource } from '../../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { AsyncResourceType } from '../../../utils/services/http/asyncResource/asyncResourceConstants.ts';

const VIEWED_BOARDS_THRESHOLD = 15;
const STORED_ELEMENTS_THRESHOLD = 750;

const log = logger.createChannel(LoggerChannel.PURGING_SYSTEM);

/** The root boards, the current board and the recent ones, and all that lie above those. */
function getUnpurgeableBoardIds(state: RootState) {
  const parentIds = parentIdMapSelector(state);
  return compact([
    getCurrentUserRootBoardId(state),
    getCurrentUserQuickNotesRootId(state),
    getCurrentBoardId(state),
    ...getSortedViewedBoardIds(state).slice(0, VIEWED_BOARDS_THRESHOLD),
  ]).flatMap((boardId) => getFullPath(parentIds, boardId));
}

function getOldBoardIds(state: RootState) {
  const unpurgeableIds = new Set(getUnpurgeableBoardIds(state));
  return getSortedViewedBoardIds(state).filter((boardId) => {
    const board = getBoardResource(state, boardId);
    // Only a board that is held whole can be read back from the database.
    return !unpurgeableIds.has(boardId) && board?.fetched && !board.fetching;
  });
}

/** Rights and breadcrumbs are worked out from boards and aliases, and a clone is drawn from its original. */
function getProtectedIds(state: RootState) {
  const parentIds = parentIdMapSelector(state);
  const neededIds = [...getElements(state)].map(([id, element]) => {
    if (isClone(element)) return getLinkTo(element);
    return isBoardLike(element) ? id : undefined;
  });
  return new Set(compact(neededIds).flatMap((id) => getFullPath(parentIds, id)));
}

/** Drops from the store the contents of the boards that were not looked at lately. They stay in the database. */
export const purgeOldBoards = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const storedCount = getElements(state).size;
  if (storedCount <= STORED_ELEMENTS_THRESHOLD) return;

  const boardIds = getOldBoardIds(state);
  if (boardIds.length === 0) return;

  const protectedIds = getProtectedIds(state);
  const graph = boardVisibleElementGraphSelector(state);
  const elementIds = boardIds.flatMap((boardId) => graph[boardId] ?? []).filter((id) => !protectedIds.has(id));
  if (elementIds.length === 0) return;

  const counts = { elementsToPurgeCount: elementIds.length, remainingElementsCount: storedCount - elementIds.length };
  log.info('Purging elements', counts);
  sendNewRelicPageAction('elementPurge', counts);
  const actions = [elementsPurge(elementIds, boardIds), cachedAsyncResource(AsyncResourceType.boards, boardIds)];
  dispatch(createBatchAction({ actions }));
};

/** Answers the function to call after each action. What goes is decided when it goes, so nothing in use is taken. */
export function createElementPurge({ dispatch }: AppMiddlewareApi) {
  const purgeWhenIdle = rICThrottle(() => dispatch(purgeOldBoards()));

  return (action: AppAction) => {
    if (action.type === USER_NAVIGATE && !action.remote) purgeWhenIdle();
  };
}
