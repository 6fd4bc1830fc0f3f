import { noop } from 'es-toolkit';
import { useEffect } from 'react';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getClientIdSelector } from '../../user/clientDataSelector.ts';
import { NULL_CLIENT_ID } from '../../user/currentUserConstants.ts';
import { getCurrentUserId, isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { refetchCurrentBoard } from '../../utils/socket/boardCatchUp.ts';
import { waitForEditsSaved } from '../../utils/socket/saveCheck.ts';
import { isCurrentBoardFetched } from '../board/boardSelector.ts';
import { ANY_BOARD, takeDrafts } from './keepDraft.ts';

const bringBackDrafts =
  (boardId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const userId = getCurrentUserId(getState());
    const drafts = [...(await takeDrafts({ userId, boardId })), ...(await takeDrafts({ userId, boardId: ANY_BOARD }))];
    if (drafts.length === 0) return;
    try {
      const { recoverDrafts } = await loadOnceServed(() => import('./recoverDrafts.ts'));
      // A draft continues what its page has saved, and that may still be on its way.
      await dispatch(waitForEditsSaved());
      await dispatch(refetchCurrentBoard());
      if (getCurrentBoardId(getState()) === boardId) await dispatch(recoverDrafts(drafts, boardId));
    } finally {
      // Those that have not been dealt with wait for the next visit.
      for (const { draft } of drafts) draft.release();
    }
  };

/** Saves what editors have left unsaved on the board, when their author sees it again. */
export function useDraftRecovery(boardId: string) {
  const dispatch = useAppDispatch();
  const isReady = useAppSelector(
    (state) =>
      isCurrentUserAvailable(state) && isCurrentBoardFetched(state) && getClientIdSelector(state) !== NULL_CLIENT_ID,
  );

  useEffect(() => {
    if (isReady) dispatch(bringBackDrafts(boardId)).catch(noop);
  }, [dispatch, boardId, isReady]);
}
