import { useEffect } from 'react';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { getClientIdSelector } from '../../user/clientDataSelector.ts';
import { NULL_CLIENT_ID } from '../../user/currentUserConstants.ts';
import { getCurrentUserId, isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { isCurrentBoardFetched } from '../board/boardSelector.ts';
import { takeDrafts } from './keepDraft.ts';

/** Saves what editors have left unsaved on the board, when their author sees it again. */
export function useDraftRecovery(boardId: string) {
  const { dispatch, getState } = useAppStore();
  const isReady = useAppSelector(
    (state) =>
      isCurrentUserAvailable(state) && isCurrentBoardFetched(state) && getClientIdSelector(state) !== NULL_CLIENT_ID,
  );

  useEffect(() => {
    if (!isReady) return;
    void takeDrafts({ userId: getCurrentUserId(getState()), boardId }).then(async (drafts) => {
      if (drafts.length === 0) return;
      const { recoverDrafts } = await loadOnceServed(() => import('./recoverDrafts.ts'));
      await dispatch(recoverDrafts(drafts, boardId));
    });
  }, [dispatch, getState, boardId, isReady]);
}
