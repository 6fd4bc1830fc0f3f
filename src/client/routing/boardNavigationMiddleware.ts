import { isAction } from '#common/actionUtils.ts';
import { userNavigate } from '#common/users/userNavigationActions.ts';
import { startOperation } from '../analytics/timing/analyticsTimingService.ts';
import { saveActiveEditor } from '../components/documentEditor/store/activeEditorActions.ts';
import type { CurrentBoardIdSetAction } from '../currentBoard/currentBoardIdActions.ts';
import { CURRENT_BOARD_ID_SET } from '../currentBoard/currentBoardIdConstants.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { isCurrentBoardFetched } from '../element/board/boardSelector.ts';
import { finishCurrentEditing } from '../element/editing/currentlyEditingActions.ts';
import { deselectAllElements, releaseBoardInView } from '../element/selection/selectionActions.ts';
import type { AppMiddleware, AppThunk, RootState } from '../store/storeTypes.ts';
import { CURRENT_USER_SET } from '../user/currentUserConstants.ts';
import {
  getCurrentUserId,
  getCurrentUserIsGuest,
  getCurrentUserQuickNotesRootId,
  isCurrentUserAvailable,
} from '../user/currentUserSelector.ts';
import { refreshPresence } from '../utils/collaboration/collaborationActions.ts';
import { PERMISSION_TOKEN_SET } from '../utils/permissions/permissionsConstants.ts';
import { getClosestPermissionId, getPermissionToken } from '../utils/permissions/permissionsSelector.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import { selectIsSocketConnected } from '../utils/socket/socketConnectionSelector.ts';
import { startsWithPreview, startsWithPublishPreview } from './routePaths.ts';
import { getLocation, getLocationPathname } from './routingSelector.ts';

function isPreviewing(state: RootState) {
  const pathname = getLocationPathname(state);
  return startsWithPreview(pathname) || startsWithPublishPreview(pathname);
}

/** Whether the current board was entered by a link for which the service has not yet given the token. */
function isAheadOfLink(state: RootState) {
  const permissionId = getClosestPermissionId(state, { elementId: getCurrentBoardId(state) });
  return Boolean(permissionId) && !getPermissionToken(state, { permissionId }) && !isCurrentBoardFetched(state);
}

const leaveBoard = (): AppThunk => (dispatch, getState) => {
  // An undo shows the board that was current when the text was saved.
  dispatch(saveActiveEditor());
  dispatch(finishCurrentEditing());
  const state = getState();
  if (getLocation(state)?.state?.keepSelection) return;
  // An empty selection stays unmentioned: the address of a board that was refused keeps what it names.
  dispatch(deselectAllElements({ sync: !getCurrentUserIsGuest(state) }));
};

/** Tells the people on the current board that this user has opened it. The service remembers the visit. */
export const announceArrival =
  (previousBoardId: string | null = null): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const newBoardId = getCurrentBoardId(state);
    if (!newBoardId || !isCurrentUserAvailable(state)) return;
    const userId = getCurrentUserId(state);
    // The quick notes are a page of the mobile layout, not a board to come back to.
    const persist = !isPreviewing(state) && newBoardId !== getCurrentUserQuickNotesRootId(state);
    dispatch(userNavigate({ userId, newBoardId, previousBoardId, persist }));
  };

/** What goes with every change of board, be it by a click, a step through the history or an undo. */
export const boardNavigationMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    if (action.remote) return next(action);

    if (isAction<CurrentBoardIdSetAction>(action, CURRENT_BOARD_ID_SET)) {
      const previousBoardId = getCurrentBoardId(getState());
      if (action.boardId === previousBoardId) return next(action);
      // The old board is left while it is still current: the deselection goes out on its channel.
      if (previousBoardId) {
        dispatch(leaveBoard());
        dispatch(releaseBoardInView(action.boardId));
      }
      const result = next(action);
      if (previousBoardId) startOperation('boardNavigation', { wasAlreadyFetched: isCurrentBoardFetched(getState()) });
      dispatch(announceArrival(previousBoardId));
      return result;
    }

    // At start-up the address names the board before the user is known.
    if (action.type === CURRENT_USER_SET) {
      const previousUserId = getCurrentUserId(getState());
      const result = next(action);
      if (getCurrentUserId(getState()) !== previousUserId) dispatch(announceArrival());
      return result;
    }

    // On an open line the arrival went out before the token, and the service neither let anybody in nor told who is there.
    if (action.type === PERMISSION_TOKEN_SET && selectIsSocketConnected(getState()) && isAheadOfLink(getState())) {
      const result = next(action);
      if (isAheadOfLink(getState())) return result;
      dispatch(announceArrival());
      dispatch(refreshPresence()).catch(ignoreFetchFailure);
      return result;
    }

    return next(action);
  };
