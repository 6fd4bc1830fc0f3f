/*
 * Puts the notifications button with its count into the header, along with the two popups that
 * belong to it. The contents of both popups sit behind dynamic imports, so their code is not part
 * of this module's own bundle. Guests get nothing rendered, though the hooks still run for them.
 */
import { Icon } from '#client/components/icons/Icon.tsx';
import { CountIndicator } from '#client/components/misc/CountIndicator.tsx';
import { PopupPanel } from '#client/components/popupPanel/PopupPanel.tsx';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { newNotificationsCountSelector } from '#client/notifications/notificationGroupsSelector.ts';
import { usePushMessages } from '#client/notifications/push/usePushMessages.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';
import { HeaderUtil, HeaderUtilPopupButton } from '../../HeaderUtil.tsx';

/**
 * The second argument repeats the name of the export to render, so renaming the component means
 * changing it here too.
 */
const NotificationsContent = lazyView(() => import('./popup/NotificationsContent.tsx'), 'NotificationsContent');
const PushSuggestion = lazyView(() => import('./pushPopup/PushSuggestion.tsx'), 'PushSuggestion');

export function NotificationsUtil() {
  const count = useAppSelector(newNotificationsCountSelector);
  const isOpen = useAppSelector(popupOpenSelector(PopupId.NOTIFICATIONS));
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const userId = useAppSelector(getCurrentUserId);
  // Must stay above the guest return, since React needs the same hooks in each render and isGuest
  // can change; undefined stands for having no user to serve.
  usePushMessages(isGuest ? undefined : userId);
  if (isGuest) return null;

  return (
    <HeaderUtil className="NotificationsUtil">
      <HeaderUtilPopupButton className="button-notification" label="Notifications" popupId={PopupId.NOTIFICATIONS}>
        <Icon name="nav-notifications" />
        <CountIndicator count={count} hide={isOpen} badge />
      </HeaderUtilPopupButton>
      <PopupPanel popupId={PopupId.NOTIFICATIONS} className="NotificationsPopup TabbedPopupPanel">
        <NotificationsContent />
      </PopupPanel>
      <PopupPanel popupId={PopupId.PUSH_SUGGESTION}>
        <PushSuggestion />
      </PopupPanel>
    </HeaderUtil>
  );
}
