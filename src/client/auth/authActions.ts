/*
 * Signs a user in by form or with a ready token, and reads or accepts invitations. Both `login`
 * and `register` trade credentials for a token through `fetchToken`, then hand it to
 * `signInWithToken`, which stores it, announces the success, loads the user and moves on from the
 * sign-in page. A refused request rejects before the token is stored, so no success action
 * follows. The two invitation calls return the service's data and dispatch nothing.
 */
import { pick } from 'es-toolkit';
import {
  INVITATION_ROUTE,
  type InvitationAcceptedResponse,
  type InvitationResponse,
  LOGIN_ROUTE,
  type LoginRequest,
  REGISTER_ROUTE,
  type RegisterRequest,
  type TokenResponse,
} from '#common/api/authApi.ts';
import { METHODS } from '#common/utils/http/httpConstants.ts';
import { sendAmplitudeEvent } from '../analytics/analyticsGateway.ts';
import { getDeviceId } from '../device/deviceService.ts';
import { withQuery } from '../routing/locationUtils.ts';
import { navigateToUrl } from '../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';
import { ROUTE_QUERY_KEYS } from '../routing/routingConstants.ts';
import { getLocationPathname, getLocationQuery } from '../routing/routingSelector.ts';
import type { AppThunk, RootState } from '../store/storeTypes.ts';
import { initialiseCurrentUser } from '../user/currentUserInitialisation.ts';
import { getCurrentUserIsGuest } from '../user/currentUserSelector.ts';
import { http } from '../utils/services/http/http.ts';
import { LOGIN_SUBMIT, LOGIN_SUCCESS, REGISTER_SUBMIT, REGISTER_SUCCESS } from './authConstants.ts';
import { setCurrentUserToken } from './authService.ts';
import type { SignInSuccessAction } from './authUtils.ts';
import { getReturnUrl } from './returnUrl.ts';
import { setTypedEmail } from './typedEmail.ts';

/** The service ends a session by its device, so a device that has no id yet gets one now. */
async function fetchToken(url: string, credentials: LoginRequest) {
  // `??` fills in an id only where the caller gave none, so a `deviceId` passed to `login` is the
  // one that is sent.
  const data = { ...credentials, deviceId: credentials.deviceId ?? getDeviceId() };
  return (await http<TokenResponse>({ url, method: METHODS.POST, data })).data.token;
}

/** Whoever logs in by the form that an invitation has led them to has yet to accept it. */
function getNextUrl(state: RootState) {
  const query = getLocationQuery(state);
  const { INVITE_CODE } = ROUTE_QUERY_KEYS;
  // `/login?inviteCode=abc&from=/x` leads to `/register?inviteCode=abc`, since `pick` drops the
  // rest of the query. Without the path check, a sign-in on the register page would lead back to
  // that same page.
  if (query[INVITE_CODE] && getLocationPathname(state) === ROUTE_PATHS.LOGIN)
    return withQuery(ROUTE_PATHS.REGISTER, pick(query, [INVITE_CODE]));
  return getReturnUrl(query) ?? ROUTE_PATHS.ROOT;
}

/** Takes a signed-in user from a sign-in page to where they were going. The page leaves no step in the history. */
export const navigateAfterSignIn = (): AppThunk => (dispatch, getState) =>
  dispatch(navigateToUrl(getNextUrl(getState()), { replaceUrl: true }));

export const signInWithToken =
  (token: string, successType: SignInSuccessAction['type']): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    // Stored first, so that the new token is already the current one while the user is being
    // loaded.
    setCurrentUserToken(token);
    setTypedEmail(undefined);
    dispatch({ type: successType });
    await dispatch(initialiseCurrentUser());
    // The state is read anew after the wait, so this judges the user just loaded. A guest stays on
    // the page.
    if (!getCurrentUserIsGuest(getState())) dispatch(navigateAfterSignIn());
  };

/** Rejects with the service's refusal. The credentials never enter an action. */
export const login =
  (email: string, password: string, { deviceId }: Pick<LoginRequest, 'deviceId'> = {}): AppThunk<Promise<void>> =>
  async (dispatch) => {
    dispatch({ type: LOGIN_SUBMIT });
    // The token is awaited before the sign-in is dispatched, so a refusal leaves only
    // `LOGIN_SUBMIT` behind.
    await dispatch(signInWithToken(await fetchToken(LOGIN_ROUTE, { email, password, deviceId }), LOGIN_SUCCESS));
  };

/**
 * `successCallback` is split off so that it does not end up in the request data with the other
 * values.
 */
export const register =
  ({ successCallback, ...values }: RegisterRequest & { successCallback?: () => void }): AppThunk<Promise<void>> =>
  async (dispatch) => {
    dispatch({ type: REGISTER_SUBMIT });
    await dispatch(signInWithToken(await fetchToken(REGISTER_ROUTE, values), REGISTER_SUCCESS));
    // Reached only after the sign-in has finished, so a refused registration sends no event and
    // calls no callback.
    sendAmplitudeEvent({ eventType: 'Registered', eventProperties: { entryPoint: values.registrationEntryPoint } });
    successCallback?.();
  };

/**
 * Encoding keeps the code within one path segment: `a/b` becomes `a%2Fb`.
 */
const getInvitationUrl = (inviteCode: string) => `${INVITATION_ROUTE}/${encodeURIComponent(inviteCode)}`;

export const fetchInvitation = async (inviteCode: string) =>
  (await http<InvitationResponse>({ url: getInvitationUrl(inviteCode) })).data;

/** For the signed-in user. */
export const acceptInvitation = async (inviteCode: string) =>
  (await http<InvitationAcceptedResponse>({ url: getInvitationUrl(inviteCode), method: METHODS.POST })).data;
