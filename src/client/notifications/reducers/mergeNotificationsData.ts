import { fromJS, type Map as ImMap } from 'immutable';
import { areNotificationsSimilar } from '#common/notifications/areNotificationsSimilar.ts';
import type { NotificationBatch } from '#common/notifications/notificationActions.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { isNotificationViewed } from '#common/notifications/notificationPropertyUtils.ts';

type StoredNotification = ImMap<string, unknown>;

/** The notifications by id. An entry without a `type` holds only the seen marks of one that is not loaded. */
export type NotificationsData = ImMap<string, StoredNotification>;

const removeOldViewedNotifications = (data: NotificationsData, fresh: Notification) =>
  data.filterNot((stored) => isNotificationViewed(stored) && areNotificationsSimilar(stored, fresh));

/** An unviewed notification takes the place of the viewed ones that say the same. */
export const mergeNotificationsData = (
  data: NotificationsData,
  { notifications = [] }: { notifications?: NotificationBatch },
) =>
  Object.values(notifications).reduce((merged, notification) => {
    const kept = isNotificationViewed(notification) ? merged : removeOldViewedNotifications(merged, notification);
    return kept.set(notification._id, fromJS(notification) as StoredNotification);
  }, data);
