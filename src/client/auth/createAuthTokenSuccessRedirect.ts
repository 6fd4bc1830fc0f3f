import { useEffect, useState } from 'react';
import { AUTH_STATE, AUTH_TOKEN } from '#common/api/authApi.ts';
import { parseQuery, type RouteLocation } from '../routing/locationUtils.ts';
import { navigateToRootWorkspace } from '../routing/navigationActions.ts';
import { useAppDispatch } from '../store/storeHooks.ts';
import { signInWithToken } from './authActions.ts';
import type { SignInSuccessAction } from './authUtils.ts';
import { forgetSignInState, getSignInState } from './social/signInState.ts';

/**
 * Makes the route view that finishes a sign-in. The token is read from the fragment only, which no server logs. It
 * counts only for a sign-in that this tab has begun: a mere link could put its reader into a stranger's account.
 */
export const createAuthTokenSuccessRedirect = (successType: SignInSuccessAction['type']) =>
  function AuthTokenSuccessRedirect({ location }: { location: RouteLocation }) {
    const dispatch = useAppDispatch();
    const [expectedState] = useState(getSignInState);
    const fragment = parseQuery(location.hash.slice(1));
    const token = expectedState && fragment[AUTH_STATE] === expectedState ? fragment[AUTH_TOKEN] : undefined;

    useEffect(() => {
      forgetSignInState();
      if (token) dispatch(signInWithToken(token, successType));
      else dispatch(navigateToRootWorkspace(true));
    }, [dispatch, token, successType]);

    return null;
  };
