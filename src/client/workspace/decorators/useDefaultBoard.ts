import { useEffect } from 'react';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import {
  getCurrentUserRootBoardId,
  getInitialisationLastViewedBoardId,
  isCurrentUserAvailable,
} from '../../user/currentUserSelector.ts';

const openDefaultBoard = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const lastViewedId = getInitialisationLastViewedBoardId(state);
  const boardId = lastViewedId || getCurrentUserRootBoardId(state);
  if (boardId && !getCurrentBoardId(state)) dispatch(currentBoardIdSet({ boardId, restored: Boolean(lastViewedId) }));
};

/** Where the address names no board, the user goes on where they left off, or else starts at home. */
export function useDefaultBoard() {
  const dispatch = useAppDispatch();
  const isDue = useAppSelector((state) => isCurrentUserAvailable(state) && !getCurrentBoardId(state));

  useEffect(() => {
    if (isDue) dispatch(openDefaultBoard());
  }, [dispatch, isDue]);
}
