import { buildBoardHierarchies } from '#common/elements/utils/boardHierarchyUtils.ts';
import { buildBoardSummaries } from '#common/elements/utils/boardSummaryUtils.ts';
import { USER_ERROR } from '#common/error/errorConstants.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { appSetInitialised } from '../../app/initialisation/initialisationActions.ts';
import { isAppInitCompleted, isCurrentUserInitialised } from '../../app/initialisation/initialisationSelector.ts';
import { getCurrentUserToken, watchSession } from '../../auth/authService.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { boardHierarchiesLoad } from '../../element/board/hierarchy/boardHierarchiesActions.ts';
import { boardSummariesLoad } from '../../element/board/summary/boardSummariesActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { fetchNotifications } from '../../notifications/notificationActions.ts';
import { bringRecentBoards } from '../../offline/cache/bringRecentBoards.ts';
import { getIsLocalCacheHydrated } from '../../store/localCacheSelector.ts';
import type { AppThunk, GetState } from '../../store/storeTypes.ts';
import {
  fetchAppInitialisation,
  initialiseCurrentUser,
  initialiseGuestUser,
} from '../../user/currentUserInitialisation.ts';
import { getCurrentUserIsGuest, isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { isNetworkError, isUnauthorisedError } from '../../utils/errorUtil.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';

const initialiseBoardSummariesAndHierarchies = (): AppThunk => (dispatch, getState) => {
  const elements = getElements(getState());
  const summaries = buildBoardSummaries(elements.values());
  const hierarchies = buildBoardHierarchies(elements.values());
  if (summaries.length > 0) dispatch(boardSummariesLoad(summaries));
  if (Object.keys(hierarchies).length > 0) dispatch(boardHierarchiesLoad(hierarchies));
};

/** By store, the session whose workspace is on its way. */
const sessionsUnderWay = new WeakMap<GetState, string | null>();

/** Deals with its own failures and never rejects. */
const initialiseAuthenticatedUserWorkspace = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const isSameSession = watchSession();
  const token = getCurrentUserToken();
  if (sessionsUnderWay.get(getState) === token) return;
  sessionsUnderWay.set(getState, token);
  dispatch(fetchNotifications({ after: 0 })).catch(ignoreFetchFailure);
  try {
    const { initialised } = await dispatch(fetchAppInitialisation(new Date().getTimezoneOffset()));
    if (!isSameSession()) return;
    dispatch(initialiseBoardSummariesAndHierarchies());
    dispatch(appSetInitialised({ ...initialised, boardSummaries: true }));
    dispatch(bringRecentBoards());
  } catch (error) {
    // A session that has ended is no failure: the request for the user leads to the sign-in form.
    if (!isSameSession() || isUnauthorisedError(error)) return;
    manuallyReportError({ errorMessage: 'App Init request failed', error, getState });
    // A workspace from the snapshot is of use as it is, and so is a board that came before the line broke. They ask again
    // by themselves.
    if (getIsLocalCacheHydrated(getState()) || (isNetworkError(error) && isCurrentUserAvailable(getState()))) return;
    dispatch(openErrorNotice({ errorNoticeId: USER_ERROR.APP_INIT_ERROR }));
  } finally {
    if (sessionsUnderWay.get(getState) === token) sessionsUnderWay.delete(getState);
  }
};

/** All that a view needs which shows no tree of boards. */
export const initialiseWorkspaceUser = (): AppThunk => (dispatch, getState) => {
  if (getCurrentUserIsGuest(getState())) dispatch(initialiseGuestUser());
  else if (!isCurrentUserInitialised(getState())) void dispatch(initialiseCurrentUser());
};

/** Starts, side by side, the requests whose answers the store does not hold yet. */
export const initialiseWorkspace = (): AppThunk => (dispatch, getState) => {
  dispatch(initialiseWorkspaceUser());
  const state = getState();
  if (!getCurrentUserIsGuest(state) && !isAppInitCompleted(state))
    void dispatch(initialiseAuthenticatedUserWorkspace());
};
