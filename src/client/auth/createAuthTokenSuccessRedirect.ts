import { useEffect } from 'react';
import { AUTH_TOKEN } from '#common/api/authApi.ts';
import { parseQuery, type RouteLocation } from '../routing/locationUtils.ts';
import { navigateToRootWorkspace } from '../routing/navigationActions.ts';
import { useAppDispatch } from '../store/storeHooks.ts';
import { signInWithToken } from './authActions.ts';
import type { SignInSuccessAction } from './authUtils.ts';

/** Makes the route view that finishes a sign-in. The token is read from the fragment only, which no server logs. */
export const createAuthTokenSuccessRedirect = (successType: SignInSuccessAction['type']) =>
  function AuthTokenSuccessRedirect({ location }: { location: RouteLocation }) {
    const dispatch = useAppDispatch();
    const token = parseQuery(location.hash.slice(1))[AUTH_TOKEN];

    useEffect(() => {
      if (token) dispatch(signInWithToken(token, successType));
      else dispatch(navigateToRootWorkspace(true));
    }, [dispatch, token, successType]);

    return null;
  };
