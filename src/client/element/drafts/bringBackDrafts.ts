import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { refetchCurrentBoard } from '../../utils/socket/boardCatchUp.ts';
import { waitForEditsSaved } from '../../utils/socket/saveCheck.ts';
import { ANY_BOARD, takeDrafts } from './keepDraft.ts';

const recoverBoardDrafts =
  (boardId: string, prepare: AppThunk<Promise<boolean>>): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const userId = getCurrentUserId(getState());
    const drafts = [...(await takeDrafts({ userId, boardId })), ...(await takeDrafts({ userId, boardId: ANY_BOARD }))];
    if (drafts.length === 0) return;
    try {
      const { recoverDrafts } = await loadOnceServed(() => import('./recoverDrafts.ts'));
      if (await dispatch(prepare)) await dispatch(recoverDrafts(drafts, boardId));
    } finally {
      // Those that have not been dealt with wait for the next visit.
      for (const { draft } of drafts) draft.release();
    }
  };

/** Saves what editors have left unsaved on the current board. */
export const bringBackDrafts = (boardId: string) =>
  recoverBoardDrafts(boardId, async (dispatch, getState) => {
    // A draft continues what its page has saved, and that may still be on its way.
    await dispatch(waitForEditsSaved());
    await dispatch(refetchCurrentBoard());
    return getCurrentBoardId(getState()) === boardId;
  });

/** Of what was written on a board that no longer exists, its author is offered the words. */
export const offerDraftsOfGoneBoard = (boardId: string) => recoverBoardDrafts(boardId, async () => true);
