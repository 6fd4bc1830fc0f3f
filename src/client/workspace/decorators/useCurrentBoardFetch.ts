import { useEffect, useRef } from 'react';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { fetchBoardsFromLocalCache } from '../../element/board/boardCacheService.ts';
import {
  areCurrentBoardAncestorsFetched,
  isCurrentBoardCached,
  isCurrentBoardFetched,
} from '../../element/board/boardSelector.ts';
import { fetchBoard, refreshBoard } from '../../element/board/boardService.ts';
import { getDuplicateLoadingForCurrentBoard } from '../../element/duplicate/elementDuplicateSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { selectHasSocketLostConnection, selectIsSocketConnected } from '../../utils/socket/socketConnectionSelector.ts';

/** Without a connection the fetch would only fail; the refresh after the reconnection brings the board. */
const isEnteredBoardDue = (state: RootState) => !isCurrentBoardFetched(state) && !selectHasSocketLostConnection(state);

const fetchCurrentBoard =
  ({ isFirst }: { isFirst: boolean }): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const boardId = getCurrentBoardId(state);
    if (!boardId || isCurrentBoardCached(state) || !(isFirst || isEnteredBoardDue(state))) return;

    // The first board may come from the snapshot, and then lacks only what has changed since.
    if (isCurrentBoardFetched(state)) return dispatch(refreshCurrentBoard());

    const loadAncestors = isFirst || !areCurrentBoardAncestorsFetched(state);
    dispatch(fetchBoard({ boardId, loadAncestors })).catch(ignoreFetchFailure);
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
