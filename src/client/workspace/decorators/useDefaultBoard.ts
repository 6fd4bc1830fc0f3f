import { useEffect } from 'react';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { useParams } from '../../routing/routerHooks.ts';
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
  // An element's address brings the element's own board.
  const { elementId } = useParams();
  const isDue = useAppSelector((state) => !elementId && isCurrentUserAvailable(state) && !getCurrentBoardId(state));

  useEffect(() => {
    if (isDue) dispatch(openDefaultBoard());
  }, [dispatch, isDue]);
}
