import { groupBy } from 'es-toolkit';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getCurrentUser } from '../user/currentUserSelector.ts';
import { getNotifications, orderNotificationsByDescendingTimestamp } from './notificationsSelector.ts';

/** The notifications about one board, and the views of boards below it that went with a view of it. Newest first. */
export type NotificationGroupRecord = {
  id: string;
  notifications: Notification[];
  timestamp: number;
  isUnseen: boolean;
};

export const getViewersKey = ({ actorIds = [] }: Notification) => actorIds.toSorted().join();

/** Who walks through a board and those inside it makes one piece of news, under the topmost. */
function getGroupId(notification: Notification, all: Notification[]) {
  const isViewedToo = (boardId: string) =>
    all.some(
      (other) =>
        other.elementId === boardId &&
        other.type === notification.type &&
        getViewersKey(other) === getViewersKey(notification),
    );
  return notification.details?.ancestorIds?.find(isViewedToo) ?? notification.elementId;
}

/** Newest first. */
export const getNotificationGroups = createShallowSelector(getNotifications, (all): NotificationGroupRecord[] =>
  Object.entries(
    groupBy(all.toSorted(orderNotificationsByDescendingTimestamp), (notification) => getGroupId(notification, all)),
  ).map(([id, notifications]) => ({
    id,
    notifications,
    timestamp: notifications[0].timestamp,
    isUnseen: notifications.some(({ viewedTimestamp }) => !viewedTimestamp),
  })),
);

export const getLastCheckedNotifications = (state: RootState) =>
  getCurrentUser(state).get('lastCheckedNotifications') ?? 0;

export const newNotificationsCountSelector = createShallowSelector(
  getNotificationGroups,
  getLastCheckedNotifications,
  (groups, lastChecked) => groups.filter(({ isUnseen, timestamp }) => isUnseen && timestamp >= lastChecked).length,
);
