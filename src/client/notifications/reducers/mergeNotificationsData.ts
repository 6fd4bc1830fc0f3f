import { fromJS, type Map as ImMap } from 'immutable';
import { areNotificationsSimilar } from '#common/notifications/areNotificationsSimilar.ts';
import type { NotificationBatch } from '#common/notifications/notificationActions.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { asObject } from '#common/utils/immutableHelper.ts';

type StoredNotification = ImMap<string, unknown>;

/** By id. An entry without a `type` holds only the seen marks of a notification that is not loaded. */
export type NotificationsData = ImMap<string, StoredNotification>;

const withoutOldViewed = (data: NotificationsData, fresh: Notification) =>
  data.filterNot(
    (stored) => Boolean(stored.get('viewedTimestamp')) && areNotificationsSimilar(asObject(stored), fresh),
  );

/** An unviewed notification takes the place of the viewed ones that say the same. */
export const mergeNotificationsData = (
  data: NotificationsData,
  { notifications = [] }: { notifications?: NotificationBatch },
) =>
  Object.values(notifications).reduce((merged, notification) => {
    const kept = notification.viewedTimestamp ? merged : withoutOldViewed(merged, notification);
    return kept.set(notification._id, fromJS(notification) as StoredNotification);
  }, data);
