import { useState } from 'react';
import type { ManagedModalProps } from '#client/components/modal/ModalManager.tsx';
import { useSheet } from '#client/mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '#client/mobile/structural/sheet/Sheet.tsx';
import {
  SheetBackButton,
  SheetBackdrop,
  SheetCloseButton,
  SheetContainer,
  SheetContent,
  SheetHeader,
  SheetHeading,
} from '#client/mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import type { RouteViewProps } from '#client/routing/matchRoutes.ts';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { isCurrentUserAvailable } from '../../currentUserSelector.ts';
import { AccountProfileMobile } from './AccountProfileMobile.tsx';
import { PasswordValidationProvider } from './details/PasswordValidation.tsx';
import { SetSheetHeadingContext } from './settingsParts/SettingsPage.tsx';
import { useAccountPage } from './useAccountPage.ts';
import './AccountModalSheet.scss';

/** Begins with the profile and the menu; a page takes their place, and lends the sheet its title. */
export function AccountModalSheet({ location, close }: RouteViewProps & ManagedModalProps) {
  const dispatch = useAppDispatch();
  const sheet = useSheet(SheetType.AccountSettings);
  const Page = useAccountPage(location.pathname);
  const [pageTitle, setPageTitle] = useState('');
  if (!useAppSelector(isCurrentUserAvailable)) return null;

  return (
    <Sheet {...sheet} openByDefault defaultSnapPoint={1} onCloseTransitionEnd={close}>
      <SheetBackdrop />
      <SheetContainer className="AccountModalSheet">
        <SheetHeader>
          {Page && <SheetBackButton onClick={() => dispatch(navigateToUrl(ROUTE_PATHS.ACCOUNT))} />}
          <SheetHeading className="AccountModalSheetHeading HeadingText">{Page ? pageTitle : 'Settings'}</SheetHeading>
          <SheetCloseButton />
        </SheetHeader>
        <SheetContent className="AccountModal">
          <SetSheetHeadingContext value={setPageTitle}>
            <PasswordValidationProvider>
              <div
                key={location.pathname}
                className={classNames('AccountModalContent StyledPageContent', Page ? 'slide' : 'slide-back')}
              >
                {Page ? <Page /> : <AccountProfileMobile />}
              </div>
            </PasswordValidationProvider>
          </SetSheetHeadingContext>
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}
