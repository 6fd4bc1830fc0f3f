import { useEffect, useRef } from 'react';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { fetchBoardsFromLocalCache } from '../../element/board/boardCacheService.ts';
import {
  areCurrentBoardAncestorsFetched,
  getBoardResource,
  isCurrentBoardCached,
  isCurrentBoardFetched,
} from '../../element/board/boardSelector.ts';
import { fetchBoard, refreshBoard } from '../../element/board/boardService.ts';
import { getDuplicateLoadingForCurrentBoard } from '../../element/duplicate/elementDuplicateSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { selectHasSocketLostConnection, selectIsSocketConnected } from '../../utils/socket/socketConnectionSelector.ts';

/** For this long the service may not have heard of a board that was made here, and would answer that there is none. */
const NEW_BOARD_GRACE = 10 * SECOND;

function isEnteredBoardDue(state: RootState, boardId: string) {
  // Without a connection the fetch would only fail; the refresh after the reconnection brings the board.
  if (selectHasSocketLostConnection(state)) return false;
  const createdTime = getBoardResource(state, boardId)?.meta?.createdTime ?? 0;
  return getCurrentTime() - createdTime > NEW_BOARD_GRACE;
}

const fetchCurrentBoard =
  ({ isFirst }: { isFirst: boolean }): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const boardId = getCurrentBoardId(state);
    if (!boardId || isCurrentBoardCached(state) || !(isFirst || isEnteredBoardDue(state, boardId))) return;

    // A board that was in view before, in this run or in the snapshot's, lacks only what has changed since.
    if (getBoardResource(state, boardId)?.meta?.completeTime) return dispatch(refreshCurrentBoard());

    const loadAncestors = isFirst || !areCurrentBoardAncestorsFetched(state);
    dispatch(fetchBoard({ boardId, loadAncestors, force: isCurrentBoardFetched(state) })).catch(ignoreFetchFailure);
  };

const refreshCurrentBoard = (): AppThunk => (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState());
  if (boardId) dispatch(refreshBoard({ boardId, loadAncestors: true })).catch(ignoreFetchFailure);
};

/** The local copy has missed every change that was made while the board was out of the store. */
const openCachedBoard =
  (boardId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(fetchBoardsFromLocalCache([boardId]));
    if (getCurrentBoardId(getState()) === boardId && !isCurrentBoardCached(getState())) dispatch(refreshCurrentBoard());
  };

/** Fetches each board that is entered, and what has changed on the current one whenever the socket connects. */
export function useCurrentBoardFetch() {
  const dispatch = useAppDispatch();
  const boardId = useAppSelector(getCurrentBoardId);
  const isDuplicating = useAppSelector(getDuplicateLoadingForCurrentBoard);
  const isSocketConnected = useAppSelector(selectIsSocketConnected);
  const isCached = useAppSelector(isCurrentBoardCached);
  const hasHadBoard = useRef(false);

  useEffect(() => {
    if (!boardId || isDuplicating) return;
    dispatch(fetchCurrentBoard({ isFirst: !hasHadBoard.current }));
    hasHadBoard.current = true;
  }, [dispatch, boardId, isDuplicating]);

  useEffect(() => {
    if (boardId && isCached) void dispatch(openCachedBoard(boardId));
  }, [dispatch, boardId, isCached]);

  useEffect(() => {
    if (isSocketConnected) dispatch(refreshCurrentBoard());
  }, [dispatch, isSocketConnected]);
}
