import { noop } from 'es-toolkit';
import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { getCurrentBoardId, getIsCurrentBoardRestored } from '../../currentBoard/currentBoardIdSelector.ts';
import {
  isBoardAccessDeniedError,
  isBoardGoneError,
  isBoardPasswordProtectedError,
  isTransientBoardFetchError,
} from '../../element/board/boardErrorUtils.ts';
import { getBoardResource, getCurrentBoardError, isCurrentBoardError } from '../../element/board/boardSelector.ts';
import { refreshBoard } from '../../element/board/boardService.ts';
import { offerDraftsOfGoneBoard } from '../../element/drafts/bringBackDrafts.ts';
import { getLocationUrl } from '../../routing/locationUtils.ts';
import { navigateToBoard, navigateToLogin, redirectToBoard, redirectToLogin } from '../../routing/navigationActions.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { getLocation } from '../../routing/routingSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import {
  getCurrentUserIsGuest,
  getCurrentUserRootBoardId,
  isCurrentUserAvailable,
} from '../../user/currentUserSelector.ts';
import { getBoardIdAfterFailure } from '../../user/navigationHistory/navigationHistorySelector.ts';
import { isNetworkError } from '../../utils/errorUtil.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import type { AsyncResourceError } from '../../utils/services/http/asyncResource/asyncResourceTypes.ts';
import { isAsyncEntityFetched } from '../../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { workspaceInitialisationMonitoringSingleton } from '../../workspace/initialisation/workspaceInitialisationMonitoringSingleton.ts';
import { closeErrorNotice, openErrorNotice } from './errorNoticeActions.ts';
import { getErrorNoticeData } from './errorNoticeSelector.ts';

/** The board may be refused before the user's record has arrived, which names the board to go to in its place. */
export function fetchedCurrentBoardErrorSelector(state: RootState) {
  const isViewerKnown = getCurrentUserIsGuest(state) || isCurrentUserAvailable(state);
  const error = isViewerKnown && isCurrentBoardError(state) ? getCurrentBoardError(state) : undefined;
  // While the service is away, the board stays open if it is held, or else its place says so. It comes by itself later.
  return isNetworkError(error) ? undefined : error;
}

/** Leaves the board, but not its address: that stays until the notice is closed. */
const leaveFailedBoard =
  (error: AsyncResourceError): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const rootBoardId = getCurrentUserRootBoardId(state);
    if (getCurrentBoardId(state) !== rootBoardId) {
      dispatch(currentBoardIdSet({ boardId: getBoardIdAfterFailure(state) ?? null }));
    } else {
      manuallyReportError({
        errorMessage: 'The root board has an error, this cannot be recovered from.',
        level: ROLLBAR_LEVELS.CRITICAL,
        custom: { rootBoardId, details: error },
      });
    }
  };

export const handleBoardFailure =
  (error: AsyncResourceError): AppThunk =>
  (dispatch, getState) => {
    // A board with a password needs no notice: the password form takes its place.
    if (isBoardPasswordProtectedError(error)) return;

    const state = getState();
    const isGuest = getCurrentUserIsGuest(state);
    const location = getLocation(state);
    workspaceInitialisationMonitoringSingleton.cancelTimer();

    if (isGuest && isBoardAccessDeniedError(error)) {
      // The login takes the place of the board's address: going back to that would only lead here again.
      dispatch(
        redirectToLogin({ [ROUTE_QUERY_KEYS.FROM]: location && getLocationUrl(location) }, { isBoardDenied: true }),
      );
      return;
    }
    const data = {
      error,
      boardId: getCurrentBoardId(state),
      isRestored: getIsCurrentBoardRestored(state),
      isBoardFailure: true,
    };
    dispatch(openErrorNotice({ errorNoticeId: error.code ?? 'GENERIC_ERROR', data }));
    if (isGuest) return;
    if (data.boardId && isBoardGoneError(error)) dispatch(offerDraftsOfGoneBoard(data.boardId)).catch(noop);
    dispatch(leaveFailedBoard(error));
  };

/** The board whose refusal the open notice tells of, once somebody has let the user in. */
export function getAdmittedBoardId(state: RootState) {
  const { error, boardId } = getErrorNoticeData(state) ?? {};
  const board = getBoardResource(state, boardId);
  const isAdmitted = isBoardAccessDeniedError(error) && isAsyncEntityFetched(board) && !board?.hasError;
  return isAdmitted ? boardId : undefined;
}

/** Somebody may have let the user in while the page had no connection, and could not hear of it. */
export const retryRefusedBoard = (): AppThunk => (dispatch, getState) => {
  const { error, boardId } = getErrorNoticeData(getState()) ?? {};
  if (!boardId || !isBoardAccessDeniedError(error)) return;
  dispatch(refreshBoard({ boardId, loadAncestors: true })).catch(ignoreFetchFailure);
};

export const openAdmittedBoard =
  (boardId: string): AppThunk =>
  (dispatch) => {
    dispatch(closeErrorNotice());
    dispatch(currentBoardIdSet({ boardId }));
    dispatch(redirectToBoard({ boardId }));
  };

/** Only a board that could not be loaded is left with its notice. A guest has no other one to go to. */
export const dismissErrorNotice = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const { isBoardFailure } = getErrorNoticeData(state) ?? {};
  const error = fetchedCurrentBoardErrorSelector(state);
  const boardId = getCurrentBoardId(state);

  dispatch(closeErrorNotice());
  if (!isBoardFailure) return;
  if (getCurrentUserIsGuest(state) && error && !isTransientBoardFetchError(error)) dispatch(navigateToLogin());
  else if (boardId) dispatch(navigateToBoard({ boardId, trackTiming: false }));
};
