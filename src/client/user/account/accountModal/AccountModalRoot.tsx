import { useEffect } from 'react';
import type { ManagedModalProps } from '#client/components/modal/ModalManager.tsx';
import { RouteModalRootAuthenticated } from '#client/components/modal/RouteModalRootAuthenticated.tsx';
import type { RouteViewProps } from '#client/routing/matchRoutes.ts';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { isCurrentUserAvailable } from '../../currentUserSelector.ts';
import { AccountModalMenu } from './AccountModalMenu.tsx';
import { PasswordValidationProvider } from './details/PasswordValidation.tsx';
import { useAccountPage } from './useAccountPage.ts';
import './AccountModalRoot.scss';

export function AccountModalRoot({ location, close }: RouteViewProps & ManagedModalProps) {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector(isCurrentUserAvailable);
  const Page = useAccountPage(location.pathname);

  useEffect(() => {
    if (isSignedIn && !Page) dispatch(navigateToUrl(ROUTE_PATHS.ACCOUNT_SETTINGS, { replaceUrl: true }));
  }, [dispatch, isSignedIn, Page]);

  return (
    <RouteModalRootAuthenticated
      className="AccountModalRoot AccountModal"
      label="Settings"
      close={close}
      padding={false}
    >
      <AccountModalMenu />
      <PasswordValidationProvider>
        <div key={location.pathname} className="AccountModalContent">
          {Page && <Page />}
        </div>
      </PasswordValidationProvider>
    </RouteModalRootAuthenticated>
  );
}
