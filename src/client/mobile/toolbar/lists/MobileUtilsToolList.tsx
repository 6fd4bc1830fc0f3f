import { type ReactNode, useEffect } from 'react';
import { CONTACT_SUPPORT_LINK, showSupportChat } from '#client/analytics/supportChat/contactSupportLink.ts';
import { LoadableAppRegister } from '#client/auth/modals/loadableAuthViews.ts';
import { buildAppRegisterOverlayUrl } from '#client/auth/registrationUtils.ts';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { CountIndicator } from '#client/components/misc/CountIndicator.tsx';
import { newNotificationsCountSelector } from '#client/notifications/notificationGroupsSelector.ts';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { getLocationQuery } from '#client/routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserQuickNotesRootId } from '#client/user/currentUserSelector.ts';
import { classNames } from '#client/utils/classNames.ts';
import { REGISTRATION_ENTRY_POINTS } from '#common/users/userConstants.ts';
import { PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING } from '#common/users/userEducationConstants.ts';
import { openSheet } from '../../structural/sheet/sheetActions.ts';
import { SheetType } from '../../structural/sheet/sheetTypes.ts';

type UtilButtonProps = { className?: string; icon: IconName; label: string; onClick: () => void; children?: ReactNode };

const UtilButton = ({ className, icon, label, onClick, children }: UtilButtonProps) => (
  <Button className={classNames('mobile-util-button', className)} onClick={onClick}>
    <Icon name={icon} />
    <span className="label">{label}</span>
    {children}
  </Button>
);

function PresentUtil() {
  const dispatch = useAppDispatch();
  return (
    <UtilButton
      icon="mobile-toolbar-present"
      label="Present"
      onClick={() => dispatch(openSheet(SheetType.Presentation))}
    />
  );
}

export function MobileUtilsToolList({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const isQuickNotes = useAppSelector(getCurrentUserQuickNotesRootId) === currentBoardId;
  const newCount = useAppSelector(newNotificationsCountSelector);

  return (
    <div className="MobileUtilsToolList">
      <UtilButton
        icon="mobile-toolbar-support"
        label="Support"
        onClick={() => showSupportChat() || window.open(CONTACT_SUPPORT_LINK.href)}
      />
      <UtilButton
        className="MobileSearchTool"
        icon="mobile-toolbar-search"
        label="Search"
        onClick={() => dispatch(openSheet(SheetType.SearchTool))}
      />
      <UtilButton
        className="MobileNotificationsUtil"
        icon="mobile-toolbar-notifications"
        label="Notifications"
        onClick={() => dispatch(openSheet(SheetType.Notifications))}
      >
        <CountIndicator count={newCount} badge />
      </UtilButton>
      {!isQuickNotes && <PresentUtil />}
      <UtilButton icon="mobile-toolbar-trash" label="Trash" onClick={() => dispatch(openSheet(SheetType.Trash))} />
      <UtilButton
        icon="mobile-toolbar-settings"
        label="Settings"
        onClick={() => dispatch(navigateToUrl(ROUTE_PATHS.ACCOUNT))}
      />
    </div>
  );
}

export function MobileGuestUtilsToolList({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const registerUrl = buildAppRegisterOverlayUrl({
    currentBoardId,
    locationQuery: useAppSelector(getLocationQuery),
    registrationEntryPoint: REGISTRATION_ENTRY_POINTS.PUBLISHED_REGISTRATION,
    onboarding: PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING,
  });
  useEffect(() => void LoadableAppRegister.preload(), []);

  return (
    <div className="MobileUtilsToolList">
      <UtilButton icon="mobile-toolbar-login" label="Log in" onClick={() => dispatch(navigateToUrl(registerUrl))} />
      <PresentUtil />
      <UtilButton
        icon="mobile-toolbar-report-content"
        label="Report this"
        onClick={() => dispatch(openSheet(SheetType.ReportContent))}
      />
    </div>
  );
}
