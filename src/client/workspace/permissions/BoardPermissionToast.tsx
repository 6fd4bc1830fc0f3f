import { type ReactNode, useEffect } from 'react';
import { isFeedbackOnlyAccess, isFullAccess, isReadOnly } from '#common/permissions/permissionUtil.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { getShowMandatoryCookieBanner, isOneTrustInitialised } from '../../app/oneTrust/oneTrustSelectors.ts';
import { LoadableAppRegister } from '../../auth/modals/loadableAuthViews.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { RestoreBoardButton } from '../../element/board/RestoreBoardButton.tsx';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { Toast } from '../../structural/toast/Toast.tsx';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { openGuestSignUp } from '../../user/guestNavigationActions.ts';
import { classNames } from '../../utils/classNames.ts';
import {
  getCurrentBoardPermissions,
  getIsCurrentBoardInTrash,
  getUnconstrainedPermissions,
} from '../../utils/permissions/permissionsSelector.ts';
import './BoardPermissionToast.scss';

/** Lets the guest see the board before being asked. */
const SIGN_UP_DELAY = SECOND;

const FEEDBACK_ICON = <Icon name="board-status-feedback" />;
const READ_ONLY_ICON = <Icon name="board-status-read-only" />;

/** An edit link is of use only with an account. */
function DesktopGuestFullBoardPermissionHandler() {
  const dispatch = useAppDispatch();
  const isConsentSettled = useAppSelector(
    (state) => isOneTrustInitialised(state) && !getShowMandatoryCookieBanner(state),
  );

  useEffect(() => {
    if (!isConsentSettled) return undefined;
    const timer = setTimeout(() => dispatch(openGuestSignUp()), SIGN_UP_DELAY);
    return () => clearTimeout(timer);
  }, [dispatch, isConsentSettled]);

  return null;
}

function GuestToast({ className, children }: { className?: string; children: ReactNode }) {
  const dispatch = useAppDispatch();
  return (
    <Toast className={classNames('BoardPermissionToast GuestBoardPermissionToast', className)}>
      <Button onClick={() => dispatch(openGuestSignUp({ isAsked: true }))}>{children}</Button>
    </Toast>
  );
}

const GuestFullBoardPermissionToast = () =>
  useAppSelector(selectIsMobileAppMode) ? (
    <GuestToast className="MobileGuestFullBoardPermissionToast edit">Sign up to edit</GuestToast>
  ) : (
    <DesktopGuestFullBoardPermissionHandler />
  );

/** Names what an account would allow. */
function GuestBoardPermissionToast() {
  const permissions = useAppSelector(getUnconstrainedPermissions);
  useEffect(() => void LoadableAppRegister.preload(), []);

  if (isFullAccess(permissions)) return <GuestFullBoardPermissionToast />;
  if (isFeedbackOnlyAccess(permissions))
    return <GuestToast className="feedback">{FEEDBACK_ICON} Add a comment</GuestToast>;
  return isReadOnly(permissions) && <GuestToast className="read-only">{READ_ONLY_ICON} Read only</GuestToast>;
}

function UserBoardPermissionToast() {
  const permissions = useAppSelector(getCurrentBoardPermissions);
  const boardId = useAppSelector((state) => getIsCurrentBoardInTrash(state) && getCurrentBoardId(state));
  const className = 'BoardPermissionToast UserBoardPermissionToast';
  if (boardId) {
    return (
      <Toast className={className}>
        <Icon name="context-menu-trash" /> This board is in the trash{' '}
        <RestoreBoardButton boardId={boardId} view={StyledButton} />
      </Toast>
    );
  }
  if (isFeedbackOnlyAccess(permissions))
    return <Toast className={`${className} feedback`}>{FEEDBACK_ICON} Comment only</Toast>;
  return isReadOnly(permissions) && <Toast className={className}>{READ_ONLY_ICON} Read only</Toast>;
}

export function BoardPermissionToast() {
  return useAppSelector(getCurrentUserIsGuest) ? <GuestBoardPermissionToast /> : <UserBoardPermissionToast />;
}
