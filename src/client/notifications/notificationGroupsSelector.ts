import { groupBy } from 'es-toolkit';
import {
  NOTIFICATION_GROUP_TYPES,
  type NotificationGroupType,
  NotificationType,
} from '#common/notifications/notificationConstants.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getCurrentUser } from '../user/currentUserSelector.ts';
import { getNotifications, orderNotificationsByDescendingTimestamp } from './notificationsSelector.ts';

/**
 * The notifications about one board, and the views of boards below it that went with a view of it; or about one
 * template; or about neither. Newest first.
 */
export type NotificationGroupRecord = {
  groupType: NotificationGroupType;
  /** The id of the board or the template. */
  id: string;
  notifications: Notification[];
  timestamp: number;
  isUnseen: boolean;
};

export const getViewersKey = ({ actorIds = [] }: Notification) => actorIds.toSorted().join();

/** Who walks through a board and those inside it makes one piece of news, under the topmost. */
function getTopmostBoardId(notification: Notification, all: Notification[]) {
  const isViewedToo = (boardId: string) =>
    all.some(
      (other) =>
        other.elementId === boardId &&
        other.type === notification.type &&
        getViewersKey(other) === getViewersKey(notification),
    );
  return notification.details?.ancestorIds?.find(isViewedToo) ?? notification.elementId;
}

function getNotificationGroup(notification: Notification, all: Notification[]) {
  const { type, elementId: id } = notification;
  if (!id) return { groupType: NOTIFICATION_GROUP_TYPES.GENERAL, id: NOTIFICATION_GROUP_TYPES.GENERAL };
  if (type === NotificationType.NEW_TEMPLATE) return { groupType: NOTIFICATION_GROUP_TYPES.TEMPLATE, id };
  return { groupType: NOTIFICATION_GROUP_TYPES.ELEMENT, id: getTopmostBoardId(notification, all) };
}

/** Newest first. */
export const getNotificationGroups = createShallowSelector(getNotifications, (all): NotificationGroupRecord[] => {
  const newestFirst = all.toSorted(orderNotificationsByDescendingTimestamp);
  const groups = groupBy(newestFirst, (notification) => Object.values(getNotificationGroup(notification, all)).join());
  return Object.values(groups).map((notifications) => ({
    ...getNotificationGroup(notifications[0], all),
    notifications,
    timestamp: notifications[0].timestamp,
    isUnseen: notifications.some(({ viewedTimestamp }) => !viewedTimestamp),
  }));
});

export const getLastCheckedNotifications = (state: RootState) =>
  getCurrentUser(state).get('lastCheckedNotifications') ?? 0;

export const newNotificationsCountSelector = createShallowSelector(
  getNotificationGroups,
  getLastCheckedNotifications,
  (groups, lastChecked) => groups.filter(({ isUnseen, timestamp }) => isUnseen && timestamp >= lastChecked).length,
);
