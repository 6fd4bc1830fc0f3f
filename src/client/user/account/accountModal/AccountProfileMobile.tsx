import { logout } from '#client/auth/authLogoutActions.ts';
import { Button } from '#client/components/buttons/Button.tsx';
import { SimpleUserAvatar } from '#client/components/userAvatar/UserAvatar.tsx';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { navigateToRootWorkspace, returnToCurrentBoard } from '#client/routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { switchToDesktopMode } from '#client/utils/grid/gridActions.ts';
import { VersionBanner } from '#client/workspace/header/workspaceToolsHeader/account/VersionBanner.tsx';
import { getFullName, getUserEmail } from '#common/users/utils/userPropertyUtils.ts';
import { getCurrentUser, getCurrentUserQuickNotesRootId } from '../../currentUserSelector.ts';
import { AccountModalMenu } from './AccountModalMenu.tsx';

const AVATAR_SIZE = 56;

/** The desktop layout has no page for the quick notes. */
const leaveMobileLayout = (): AppThunk => (dispatch, getState) => {
  const isOnQuickNotes = getCurrentBoardId(getState()) === getCurrentUserQuickNotesRootId(getState());
  dispatch(isOnQuickNotes ? navigateToRootWorkspace() : returnToCurrentBoard());
  dispatch(switchToDesktopMode());
};

export function AccountProfileMobile() {
  const dispatch = useAppDispatch();
  const user = useAppSelector(getCurrentUser);

  return (
    <div className="AccountProfile AccountModalSection">
      <div className="profile AccountPopup">
        <SimpleUserAvatar user={user} size={AVATAR_SIZE} />
        <div className="user-name">
          <h3 className="name">{getFullName(user)}</h3>
          <div className="email">{getUserEmail(user)}</div>
        </div>
      </div>
      <VersionBanner />
      <AccountModalMenu />
      <Button className="AccountModeLink" onClick={() => dispatch(leaveMobileLayout())}>
        Switch to desktop view
      </Button>
      <Button className="AccountModeLink" onClick={() => dispatch(logout())}>
        Log out
      </Button>
    </div>
  );
}
