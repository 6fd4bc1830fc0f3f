import { getDesktopNotification } from '#common/notifications/desktopNotification.ts';
import { getNotificationKind } from '#common/notifications/notificationKinds.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { spaceNotices } from '#common/notifications/spaceNotices.ts';
import { wantsCommunication } from '#common/users/utils/userPropertyUtils.ts';
import { navigateToUrl } from '../../routing/navigationActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getCurrentUser } from '../../user/currentUserSelector.ts';
import { fetchUsersById } from '../../user/userService.ts';
import { getUsers } from '../../user/usersSelector.ts';
import { getFirstName } from '../../user/userUtil.ts';
import { suggestPushNotifications } from '../../workspace/header/workspaceToolsHeader/notifications/pushPopup/pushSuggestionActions.ts';
import { getNotifications } from '../notificationsSelector.ts';
import { NOTIFICATION_PERMISSIONS } from './pushNotificationsConstants.ts';
import { getPushNotificationsPermission } from './pushNotificationsManager.ts';

const notices = spaceNotices();

/** Shows the notification as it is by now, unless it has been seen or taken back. */
const showOnDesktop =
  ({ _id }: Notification): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const notification = getNotifications(getState()).find((held) => held._id === _id);
    if (!notification || notification.viewedTimestamp || document.hasFocus()) return;
    const { actorIds = [] } = notification;
    const names = actorIds.map((id) => getFirstName(getUsers(getState()).get(id), 'Someone'));
    const { title, url, ...options } = getDesktopNotification(notification, names, getCurrentUser(getState()));

    // The browser takes this notification and the push message for one only when the worker shows both.
    const worker = await navigator.serviceWorker?.getRegistration();
    if (worker?.active) return worker.showNotification(title, { ...options, data: { url } });

    const shown = new window.Notification(title, options);
    shown.onclick = () => {
      window.focus();
      shown.close();
      dispatch(navigateToUrl(url));
    };
  };

/** Shows what the user wants to hear of. Whoever has not yet given the permission learns what it is good for. */
export const announce =
  (notifications: Notification[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const user = getCurrentUser(getState());
    const wanted = notifications.filter((each) =>
      wantsCommunication(user, 'pushPreferences', getNotificationKind(each)?.category ?? 0),
    );
    if (wanted.length === 0) return;
    if (getPushNotificationsPermission() !== NOTIFICATION_PERMISSIONS.granted)
      return dispatch(suggestPushNotifications());

    await dispatch(fetchUsersById(wanted.flatMap(({ actorIds = [] }) => actorIds)));
    for (const notification of wanted) notices.add(notification, () => void dispatch(showOnDesktop(notification)));
  };
