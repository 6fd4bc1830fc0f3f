import { useEffect } from 'react';
import type { ManagedModalProps } from '../../../components/modal/ModalManager.tsx';
import { RouteModalRootAuthenticated } from '../../../components/modal/RouteModalRootAuthenticated.tsx';
import type { RouteViewProps } from '../../../routing/matchRoutes.ts';
import { navigateToUrl } from '../../../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../../../routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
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
