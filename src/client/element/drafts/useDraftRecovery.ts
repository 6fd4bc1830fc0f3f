import { useEffect } from 'react';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { getCurrentUserId, isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { isCurrentBoardFetched } from '../board/boardSelector.ts';
import { findDraftIds } from './draftMarks.ts';

/** Saves what a page has taken with it, when their author sees the board again. */
export function useDraftRecovery(boardId: string) {
  const { dispatch, getState } = useAppStore();
  const isReady = useAppSelector((state) => isCurrentUserAvailable(state) && isCurrentBoardFetched(state));

  useEffect(() => {
    const ids = isReady ? findDraftIds({ userId: getCurrentUserId(getState()), boardId }) : [];
    if (ids.length === 0) return;
    void loadOnceServed(() => import('./recoverDrafts.ts')).then(({ recoverDrafts }) => dispatch(recoverDrafts(ids)));
  }, [dispatch, getState, boardId, isReady]);
}
