import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { PageLoader } from '../components/loaders/PageLoader.tsx';
import { getLocationUrl, type QueryParams, withQuery } from '../routing/locationUtils.ts';
import { navigateToUrl } from '../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';
import { ROUTE_QUERY_KEYS } from '../routing/routingConstants.ts';
import { getLocation } from '../routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { isCurrentUserAvailable } from '../user/currentUserSelector.ts';
import { getCurrentUserToken } from './authService.ts';
import { isRedirectUrl } from './returnUrl.ts';

/** Where a visitor without a token is sent: by default to the sign-in form, and from there back here. */
type WayOut = { redirectParams?: QueryParams; redirectToRegister?: boolean; redirectToUrl?: string };

/** Replaces the address: otherwise, going back would only lead to the guard again. */
const sendAway =
  ({ redirectParams, redirectToRegister, redirectToUrl }: WayOut): AppThunk =>
  (dispatch, getState) => {
    const location = getLocation(getState());
    const formPath = redirectToRegister ? ROUTE_PATHS.REGISTER : ROUTE_PATHS.LOGIN;
    const params = redirectParams ?? { [ROUTE_QUERY_KEYS.FROM]: location && getLocationUrl(location) };
    const url = isRedirectUrl(redirectToUrl) ? redirectToUrl : withQuery(formPath, params);
    dispatch(navigateToUrl(url, { replaceUrl: true }));
  };

/** Keeps a route for signed-in users. */
export function AuthenticatedContainer({ children, ...wayOut }: WayOut & { children?: ReactNode }) {
  const dispatch = useAppDispatch();
  const isUserAvailable = useAppSelector(isCurrentUserAvailable);

  const requireToken = useEffectEvent(() => {
    if (getCurrentUserToken()) return;
    console.warn('AuthenticatedContainer: Attempted to access an authenticated page without an authentication token');
    dispatch(sendAway(wayOut));
  });
  useEffect(() => requireToken(), []);

  return isUserAvailable ? children : <PageLoader />;
}
