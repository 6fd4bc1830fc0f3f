import type { AppAction } from '#common/actions/actionTypes.ts';
import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { fetchBoard } from '../../element/board/boardService.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getEditedElementIds } from './editedElementIds.ts';

export const refetchCurrentBoard = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState());
  if (boardId) await dispatch(fetchBoard({ boardId, loadAncestors: false, force: true }));
};

type CatchUpOptions = {
  refetch(): Promise<unknown>;
  /** Connected, with every edit answered. At any other time the service's copy would undo edits on screen. */
  isInStep(): boolean;
};

/** Reads the current board again whenever the store may have come to differ from the service. */
export function createBoardCatchUp({ refetch, isInStep }: CatchUpOptions) {
  let isDue = false;
  let isFetching = false;

  async function runIfDue() {
    if (!isDue || isFetching || !isInStep()) return;

    isDue = false;
    isFetching = true;
    try {
      await refetch();
    } catch (error) {
      // The next answer or connection brings the next try. Trying again at once could go on for ever.
      isDue = true;
      manuallyReportError({ errorMessage: 'Unable to refresh the board', level: ROLLBAR_LEVELS.WARNING, error });
      return;
    } finally {
      isFetching = false;
    }
    await runIfDue();
  }

  function markDue() {
    isDue = true;
  }

  /** The service applies an unanswered edit after the one it has just relayed; the store did it the other way round. */
  function noteRemoteEdit(action: AppAction, unanswered: Iterable<AppAction>) {
    const ids = new Set(getEditedElementIds(action));
    if (isDue || ids.size === 0) return;
    if ([...unanswered].flatMap(getEditedElementIds).some((id) => ids.has(id))) markDue();
  }

  return { markDue, noteRemoteEdit, runIfDue };
}
