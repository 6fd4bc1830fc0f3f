import { compact } from 'es-toolkit';
import { sendNewRelicPageAction } from '#client/analytics/timing/analyticsTimingService.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { elementsPurge } from '#client/element/actions/elementLoadActions.ts';
import { getAttachments } from '#client/element/attachments/attachmentsSelector.ts';
import { getBoardResource } from '#client/element/board/boardSelector.ts';
import {
  boardVisibleElementGraphSelector,
  parentIdMapSelector,
} from '#client/element/selectors/elementGraphSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { logger } from '#client/logger/logger.ts';
import { LoggerChannel } from '#client/logger/loggerConstants.ts';
import type { AppMiddlewareApi, AppThunk, RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserQuickNotesRootId, getCurrentUserRootBoardId } from '#client/user/currentUserSelector.ts';
import { getSortedViewedBoardIds } from '#client/user/navigationHistory/navigationHistorySelector.ts';
import { rICThrottle } from '#client/utils/rIC.ts';
import { cachedAsyncResource } from '#client/utils/services/http/asyncResource/asyncResourceActions.ts';
import { AsyncResourceType } from '#client/utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getRecentStepIds } from '#client/utils/undoRedo/undoRedoSelector.ts';
import { getClipboardSave } from '#client/workspace/clipboard/clipboardSelectors.ts';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { getFullPath } from '#common/dataStructures/treeUtils.ts';
import { getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike, isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';

/** How many boards, the ones last viewed, are kept whole, and how many elements whatever they are. */
const LIMITS = { viewedBoards: 15, elements: 750 };

const log = logger.createChannel(LoggerChannel.PURGING_SYSTEM);

/**
 * The root boards, the current board and the recent ones, those of the last steps, of the clipboard and of files on their
 * way, and all that lie above these.
 */
function getUnpurgeableBoardIds(state: RootState, viewedBoards: number) {
  const parentIds = parentIdMapSelector(state);
  const elementIdsInHand = [
    ...getRecentStepIds(state),
    ...(getClipboardSave(state)?.elements.map(({ id }) => id) ?? []),
    ...getAttachments(state).keys(),
  ];
  return compact([
    ...elementIdsInHand,
    getCurrentUserRootBoardId(state),
    getCurrentUserQuickNotesRootId(state),
    getCurrentBoardId(state),
    ...getSortedViewedBoardIds(state).slice(0, viewedBoards),
  ]).flatMap((id) => getFullPath(parentIds, id));
}

function getOldBoardIds(state: RootState, viewedBoards: number) {
  const unpurgeableIds = new Set(getUnpurgeableBoardIds(state, viewedBoards));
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
export const purgeOldBoards =
  (limits = LIMITS): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const storedCount = getElements(state).size;
    if (storedCount <= limits.elements) return;

    const boardIds = getOldBoardIds(state, limits.viewedBoards);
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
