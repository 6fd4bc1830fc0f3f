import { noop } from 'es-toolkit';
import { CLEAR_SESSION_ROUTE } from '#common/api/authApi.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { HEADERS } from '#common/utils/http/httpConstants.ts';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';
import { getDeviceId } from '../device/deviceService.ts';
import { hasUploads, hasUploadsAtRisk } from '../element/attachments/attachmentsSelector.ts';
import { selectUnsavedCommentsOnCurrentBoardCount } from '../element/comment/store/commentsInputSelector.ts';
import { getLocationUrl } from '../routing/locationUtils.ts';
import { navigateToUrl, redirectToLogin } from '../routing/navigationActions.ts';
import { closeScreens, reopenScreens } from '../routing/openScreens.ts';
import { ROUTE_QUERY_KEYS } from '../routing/routingConstants.ts';
import { getLocation } from '../routing/routingSelector.ts';
import type { AppThunk, RootState } from '../store/storeTypes.ts';
import { getUnsavedCommentsQuestion } from '../store/unsavedCommentsAlertMiddleware.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '../user/currentUserSelector.ts';
import { http } from '../utils/services/http/http.ts';
import { waitForEditsSaved } from '../utils/socket/saveCheck.ts';
import { getCurrentUserToken, watchSession } from './authService.ts';
import { getReturnUrl } from './returnUrl.ts';
import { forgetSession } from './sessionCleanup.ts';

const SAVE_TIME_LIMIT = 3 * SECOND;
const UNSAVED_QUESTION =
  'Some of your changes have not been saved yet. They stay on this device until you log in here again. Log out anyway?';
const UPLOADS_QUESTION = 'In-progress uploads will be lost if you log out. Log out anyway?';

/** Names the token itself: by the time the request leaves, the stored one is gone. */
function clearUserSession() {
  const token = getCurrentUserToken();
  return http({ url: CLEAR_SESSION_ROUTE, headers: token ? { [HEADERS.AUTHORIZATION]: `Bearer ${token}` } : {} });
}

const signOutLocally =
  ({ sync }: { sync: boolean }): AppThunk =>
  (dispatch, getState) => {
    // The screens close first, because some of them note on the device where they were left.
    closeScreens();
    forgetSession();
    dispatch({
      type: LOGOUT,
      deviceId: getDeviceId(),
      userId: getCurrentUserId(getState()),
      timestamp: getCurrentTime(),
      sync,
    });
  };

/** Signs this device out at once, whether or not the service can be reached. */
export const simpleLogout = (): AppThunk => (dispatch) => {
  clearUserSession().catch(noop);
  dispatch(signOutLocally({ sync: true }));
};

/** Signs out at the user's wish: the last edits get the time to arrive, and what cannot is not left behind unasked. */
export const logout = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const draftCount = selectUnsavedCommentsOnCurrentBoardCount(getState());
  if (draftCount > 0 && !window.confirm(getUnsavedCommentsQuestion(draftCount))) return;
  if (hasUploadsAtRisk(getState()) && !window.confirm(UPLOADS_QUESTION)) return;

  const isSameSession = watchSession();
  closeScreens();
  const isAllSaved = (await dispatch(waitForEditsSaved(SAVE_TIME_LIMIT))) && !hasUploads(getState());
  if (isSameSession() && (isAllSaved || window.confirm(UNSAVED_QUESTION))) dispatch(simpleLogout());
  else reopenScreens();
};

/** For whoever is to go on at the present address, but with another account. */
export const logoutAndStay = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const location = getLocation(getState());
  await dispatch(logout());
  if (location && getCurrentUserIsGuest(getState()))
    dispatch(navigateToUrl(getLocationUrl(location), { replaceUrl: true }));
};

/** The query with which the sign-in form leads back to the present address. */
export function getWayBack(state: RootState) {
  const location = getLocation(state);
  return { [ROUTE_QUERY_KEYS.FROM]: location && (getReturnUrl(location.query) ?? getLocationUrl(location)) };
}

/** For a token that the service no longer takes. Signing in again leads back to the present address. */
export const leaveEndedSession = (): AppThunk => (dispatch, getState) => {
  const wayBack = getWayBack(getState());
  dispatch(signOutLocally({ sync: false }));
  dispatch(redirectToLogin(wayBack, { isSessionEnded: true }));
};
