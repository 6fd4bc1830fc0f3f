import { AUTH_STATE, SOCIAL_SIGN_IN_ROUTE } from '#common/api/authApi.ts';
import { type AuthFlow, getSignInProviderName, OAUTH_ERROR } from '#common/auth/authConstants.ts';
import { getDeviceId } from '../../device/deviceService.ts';
import { getDesktopIntegration } from '../../platform/environment.ts';
import { withQuery } from '../../routing/locationUtils.ts';
import { redirectToLogin } from '../../routing/navigationActions.ts';
import { navigateWindowToApi } from '../../routing/pageLoad.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { getLocationQuery } from '../../routing/routingSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getReturnUrl } from '../returnUrl.ts';
import { createSignInState } from './signInState.ts';

/** Leaves the application for the service, which sends the window back with a token or an error. */
export const startSocialSignIn =
  (provider: string, flow: AuthFlow): AppThunk =>
  (dispatch, getState) => {
    const wayBack = { [ROUTE_QUERY_KEYS.FROM]: getReturnUrl(getLocationQuery(getState())) };

    // The desktop window has an origin of its own, to which the service knows no way back.
    if (getDesktopIntegration()) {
      const failure = { error: OAUTH_ERROR.UNAVAILABLE, provider: getSignInProviderName(provider) };
      return dispatch(redirectToLogin({ ...failure, ...wayBack }));
    }
    const route = `${SOCIAL_SIGN_IN_ROUTE}/${encodeURIComponent(provider)}`;
    navigateWindowToApi(
      withQuery(route, { flow, deviceId: getDeviceId(), [AUTH_STATE]: createSignInState(), ...wayBack }),
    );
  };
