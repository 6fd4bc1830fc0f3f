import { useEffect } from 'react';
import { getWayBack } from '../../../auth/authLogoutActions.ts';
import { getCurrentUserToken } from '../../../auth/authService.ts';
import type { ManagedModalProps } from '../../../components/modal/ModalManager.tsx';
import { RouteModalRootAuthenticated } from '../../../components/modal/RouteModalRootAuthenticated.tsx';
import type { RouteViewProps } from '../../../routing/matchRoutes.ts';
import { navigateToUrl, redirectToLogin } from '../../../routing/navigationActions.ts';
import { matchPath } from '../../../routing/pathPattern.ts';
import { ROUTE_PATHS } from '../../../routing/routePaths.ts';
import { useAppSelector, useAppStore } from '../../../store/storeHooks.ts';
import { isCurrentUserAvailable } from '../../currentUserSelector.ts';
import { AccountModalMenu } from './AccountModalMenu.tsx';
import { ACCOUNT_PAGES } from './accountPages.ts';
import { PasswordValidationProvider } from './details/PasswordValidation.tsx';
import './AccountModalRoot.scss';

export function AccountModalRoot({ location, close }: RouteViewProps & ManagedModalProps) {
  const { dispatch, getState } = useAppStore();
  const isSignedIn = useAppSelector(isCurrentUserAvailable);
  const Page = ACCOUNT_PAGES.find(({ path }) => matchPath(path, location.pathname))?.component;

  useEffect(() => {
    if (!getCurrentUserToken()) dispatch(redirectToLogin(getWayBack(getState())));
  }, [dispatch, getState]);

  useEffect(() => {
    if (isSignedIn && !Page) dispatch(navigateToUrl(ROUTE_PATHS.ACCOUNT_SETTINGS, { replaceUrl: true }));
  }, [dispatch, isSignedIn, Page]);

  return (
    <RouteModalRootAuthenticated className="AccountModalRoot" label="Settings" close={close} padding={false}>
      <AccountModalMenu />
      <PasswordValidationProvider>
        <div key={location.pathname} className="AccountModalContent">
          {Page && <Page />}
        </div>
      </PasswordValidationProvider>
    </RouteModalRootAuthenticated>
  );
}
