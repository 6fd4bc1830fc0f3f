import { isAction } from '#common/actionUtils.ts';
import type { CurrentBoardIdSetAction } from '../../currentBoard/currentBoardIdActions.ts';
import { CURRENT_BOARD_ID_SET } from '../../currentBoard/currentBoardIdConstants.ts';
import { getBoardResource } from '../../element/board/boardSelector.ts';
import { refreshBoard } from '../../element/board/boardService.ts';
import type { AppMiddleware, RootState } from '../../store/storeTypes.ts';
import { ignoreFetchFailure } from '../services/http/asyncResource/asyncResource.ts';
import {
  getAsyncEntityFetchedTime,
  isAsyncEntityFetched,
  isAsyncEntityFetching,
} from '../services/http/asyncResource/asyncResourceUtils.ts';
import { selectIsSocketConnected, selectSocketDisconnectionTime } from '../socket/socketConnectionSelector.ts';

function shouldCheckForModifications(state: RootState, boardId: string) {
  const board = getBoardResource(state, boardId);
  // Without a connection the request would only fail; the next connection reads the current board anyway.
  if (!selectIsSocketConnected(state) || !isAsyncEntityFetched(board) || isAsyncEntityFetching(board)) return false;

  const fetchedTime = getAsyncEntityFetchedTime(board);
  return !fetchedTime || fetchedTime < (selectSocketDisconnectionTime(state) ?? 0);
}

/** Refreshes a board on entering it, when the copy in the store is from before the socket last went down. */
export const refreshModifiedBoardMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const boardId = isAction<CurrentBoardIdSetAction>(action, CURRENT_BOARD_ID_SET) && action.boardId;
    // Since its last answer, not since the disconnection: the client may have left the board's channel before that.
    if (boardId && shouldCheckForModifications(getState(), boardId))
      dispatch(refreshBoard({ boardId, loadAncestors: true })).catch(ignoreFetchFailure);
    return next(action);
  };
