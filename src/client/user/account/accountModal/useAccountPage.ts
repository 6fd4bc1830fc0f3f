import { useEffect } from 'react';
import { getWayBack } from '#client/auth/authLogoutActions.ts';
import { getCurrentUserToken } from '#client/auth/authService.ts';
import { redirectToLogin } from '#client/routing/navigationActions.ts';
import { matchPath } from '#client/routing/pathPattern.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import { ACCOUNT_PAGES } from './accountPages.ts';

/** The page that the address names. Whoever is not signed in is sent to do so first. */
export function useAccountPage(pathname: string) {
  const { dispatch, getState } = useAppStore();

  useEffect(() => {
    if (!getCurrentUserToken()) dispatch(redirectToLogin(getWayBack(getState())));
  }, [dispatch, getState]);

  return ACCOUNT_PAGES.find(({ path }) => matchPath(path, pathname))?.component;
}
