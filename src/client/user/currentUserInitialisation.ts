import {
  APP_INIT_ROUTE,
  type AppInitQuery,
  type AppInitResponse,
  CURRENT_USER_ROUTE,
  type CurrentUserResponse,
} from '#common/api/usersApi.ts';
import { USER_ERROR } from '#common/error/errorConstants.ts';
import { getGlobalClientId } from '#common/uid/ClientIdInstance.ts';
import { refreshUser } from '#common/users/userActions.ts';
import { manuallyReportError } from '../analytics/errorReporting.ts';
import { appSetInitialised } from '../app/initialisation/initialisationActions.ts';
import { leaveEndedSession } from '../auth/authLogoutActions.ts';
import { getCurrentUserToken, watchSession } from '../auth/authService.ts';
import { openErrorNotice } from '../components/error/errorNoticeActions.ts';
import { getDeviceId } from '../device/deviceService.ts';
import { loadElements } from '../element/actions/elementLoadActions.ts';
import { rebaseFetchedElements } from '../element/rebaseFetchedElements.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { loadBoardNotificationPreferences } from '../notifications/preferences/boardNotificationPreferencesActions.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { extractErrorDetailsForAction, isUnauthorisedError } from '../utils/errorUtil.ts';
import { http } from '../utils/services/http/http.ts';
import { withRepeats } from '../utils/services/http/withRepeats.ts';
import { getSavedState } from '../utils/socket/saveCheck.ts';
import { setCurrentUser } from './currentUserActions.ts';
import { CURRENT_USER_GET_DETAILS, CURRENT_USER_GET_FAILURE, CURRENT_USER_SET_GUEST } from './currentUserConstants.ts';
import { isCurrentUserAvailable } from './currentUserSelector.ts';
import { loadUsers } from './userActions.ts';

const fetchCurrentUser = async () => (await http<CurrentUserResponse>({ url: CURRENT_USER_ROUTE })).data;

const handleUserFailure =
  (error: unknown): AppThunk =>
  (dispatch, getState) => {
    dispatch({ type: CURRENT_USER_GET_FAILURE, error: extractErrorDetailsForAction(error) });
    if (isUnauthorisedError(error)) return dispatch(leaveEndedSession());

    manuallyReportError({ errorMessage: 'Current user request failed', error, getState });
    if (!isCurrentUserAvailable(getState())) dispatch(openErrorNotice({ errorNoticeId: USER_ERROR.APP_INIT_ERROR }));
  };

const loadCurrentUser = (): AppThunk<Promise<void>> => async (dispatch) => {
  const isSameSession = watchSession();
  dispatch({ type: CURRENT_USER_GET_DETAILS });
  try {
    const { user, boardNotificationPreferences } = await withRepeats(fetchCurrentUser);
    if (!isSameSession()) return;
    getGlobalClientId().assignClientId(user.clientId);
    dispatch(setCurrentUser(user));
    dispatch(loadBoardNotificationPreferences({ boardNotificationPreferences }));
    dispatch(appSetInitialised({ currentUser: true }));
  } catch (error) {
    if (isSameSession()) dispatch(handleUserFailure(error));
  }
};

/** The request for the user's record, which the start and the workspace share. */
let requestUnderWay: { token: string; done: Promise<void> } | undefined;

/** Loads the signed-in user, and with the record a fresh client id. Deals with its own failures and never rejects. */
export const initialiseCurrentUser = (): AppThunk<Promise<void>> => async (dispatch) => {
  const token = getCurrentUserToken();
  if (!token) return;
  if (requestUnderWay?.token !== token) requestUnderWay = { token, done: dispatch(loadCurrentUser()) };
  await requestUnderWay.done;
  requestUnderWay = undefined;
};

/** Reads the record again; the client id in use stays. */
export const refreshCurrentUser = (): AppThunk<Promise<void>> => async (dispatch) => {
  const isSameSession = watchSession();
  const { user } = await fetchCurrentUser();
  if (isSameSession()) dispatch(refreshUser({ userId: user._id, user }));
};

/** All that the service knows of a guest is the device. */
export const initialiseGuestUser = (): AppThunk => (dispatch) => {
  dispatch({ type: CURRENT_USER_SET_GUEST, deviceId: getDeviceId() });
};

/** Loads the user's boards, aliases and contacts, and answers which start-up steps that has completed. */
export const fetchAppInitialisation =
  (timezoneOffset: number): AppThunk<Promise<Pick<AppInitResponse, 'initialised'>>> =>
  async (dispatch, getState) => {
    const isSameSession = watchSession();
    const savedElements = getElements(getSavedState(getState));
    const params: AppInitQuery = { timezoneOffset };
    const { data } = await withRepeats(() => http<AppInitResponse>({ url: APP_INIT_ROUTE, params }));
    if (!isSameSession()) return { initialised: {} };

    // On a weak line, people have worked on their boards for a while by now.
    dispatch(loadElements(rebaseFetchedElements(data.elements, savedElements, getElements(getState()))));
    dispatch(loadUsers(data.users));
    return { initialised: data.initialised };
  };
