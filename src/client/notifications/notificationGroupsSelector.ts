import { groupBy } from 'es-toolkit';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getCurrentUser } from '../user/currentUserSelector.ts';
import { getNotifications } from './notificationsSelector.ts';

/** The notifications about one board, newest first. */
export type NotificationGroupRecord = {
  id: string;
  notifications: Notification[];
  timestamp: number;
  isUnseen: boolean;
};

/** Newest first. */
export const getNotificationGroups = createShallowSelector(getNotifications, (all): NotificationGroupRecord[] =>
  Object.entries(groupBy(all.toReversed(), ({ elementId }) => elementId)).map(([id, notifications]) => ({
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
