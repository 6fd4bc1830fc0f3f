import { Mutex } from 'es-toolkit';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { refetchCurrentBoard } from '../../utils/socket/boardCatchUp.ts';
import { waitForEditsSaved } from '../../utils/socket/saveCheck.ts';
import { ANY_BOARD, type TakenDraft, takeDrafts } from './keepDraft.ts';

/** Two looks at a time would each miss what the other has in hand and then leaves. */
const looks = new Mutex();

const recoverBoardDrafts =
  (boardId: string, recover: (drafts: TakenDraft[]) => AppThunk<Promise<void>>): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const userId = getCurrentUserId(getState());
    const drafts: TakenDraft[] = [];
    await looks.acquire();
    try {
      for (const owner of [boardId, ANY_BOARD]) drafts.push(...(await takeDrafts({ userId, boardId: owner })));
      if (drafts.length > 0) await dispatch(recover(drafts));
    } finally {
      // Those that have not been dealt with wait for the next look.
      for (const { draft } of drafts) draft.release();
      looks.release();
    }
  };

const loadRecovery = () => loadOnceServed(() => import('./recoverDrafts.ts'));

/** Saves what editors have left unsaved on the current board. */
export const bringBackDrafts =
  (boardId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    // A draft continues what its page has saved, and that may still be on its way.
    await dispatch(waitForEditsSaved());
    const recover =
      (drafts: TakenDraft[]): AppThunk<Promise<void>> =>
      async () => {
        const { recoverDrafts } = await loadRecovery();
        await dispatch(refetchCurrentBoard());
        if (getCurrentBoardId(getState()) === boardId) await dispatch(recoverDrafts(drafts, boardId));
      };
    await dispatch(recoverBoardDrafts(boardId, recover));
  };

/**
 * The same while the service is away. What is still as the editor knew it takes the draft as it takes any edit, which the
 * service will merge with what others have done meanwhile. All else waits for the service.
 */
export const bringBackUntouchedDrafts = (boardId: string) =>
  recoverBoardDrafts(boardId, (drafts) => async (dispatch) => {
    const { recoverUntouchedDrafts } = await loadRecovery();
    await dispatch(recoverUntouchedDrafts(drafts, boardId));
  });

/** Of what was written on a board that no longer exists, its author is offered the words. */
export const offerDraftsOfGoneBoard = (boardId: string) =>
  recoverBoardDrafts(boardId, (drafts) => async (dispatch) => {
    const { recoverDrafts } = await loadRecovery();
    await dispatch(recoverDrafts(drafts, boardId));
  });
