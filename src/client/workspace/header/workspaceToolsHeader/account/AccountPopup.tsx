import { useEffect } from 'react';
import { logout } from '#client/auth/authLogoutActions.ts';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { PopupPanel } from '#client/components/popupPanel/PopupPanel.tsx';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { PopupActionsSection, PopupPanelAsideSection } from '#client/components/popupPanel/types/popupLayouts.tsx';
import { SimpleUserAvatar } from '#client/components/userAvatar/UserAvatar.tsx';
import { Link } from '#client/routing/Link.tsx';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { LoadableAccountModalRoot } from '#client/user/account/accountModal/accountRoute.ts';
import { getCurrentUser } from '#client/user/currentUserSelector.ts';
import { getFullName, getUserEmail, isStaffUser } from '#common/users/utils/userPropertyUtils.ts';
import { MobileSwitchCanvasView } from './MobileSwitchCanvasView.tsx';
import { VersionBanner } from './VersionBanner.tsx';
import './AccountPopup.scss';

const AVATAR_SIZE = 44;

function AccountUserPopup() {
  const dispatch = useAppDispatch();
  const user = useAppSelector(getCurrentUser);
  useEffect(() => void LoadableAccountModalRoot.preload(), []);

  return (
    <>
      <PopupPanelAsideSection className="profile" asideChildren={<SimpleUserAvatar user={user} size={AVATAR_SIZE} />}>
        <div className="user-name">
          <h3 className="name">{getFullName(user)}</h3>
        </div>
        <div className="email">{getUserEmail(user)}</div>
        <PopupActionsSection>
          <Link className="Button LinkButton settings-button" to={ROUTE_PATHS.ACCOUNT_SETTINGS}>
            Account settings
          </Link>
          <LinkButton onClick={() => dispatch(navigateToUrl(ROUTE_PATHS.COMPOSE))}>Invite people</LinkButton>
          {isStaffUser(user) && (
            <Link className="Button LinkButton" to={ROUTE_PATHS.ADMIN}>
              Admin console
            </Link>
          )}
          <LinkButton onClick={() => dispatch(logout())}>Log out</LinkButton>
        </PopupActionsSection>
      </PopupPanelAsideSection>
      <VersionBanner />
      <MobileSwitchCanvasView />
    </>
  );
}

export const AccountPopup = () => (
  <PopupPanel popupId={PopupId.USER} className="AccountPopup">
    <AccountUserPopup />
  </PopupPanel>
);
