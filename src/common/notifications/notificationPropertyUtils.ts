import { prop, propIn, toArray } from '../utils/immutableHelper.ts';
import { NotificationType } from './notificationConstants.ts';
import type { Reminder } from './notificationModel.ts';

// These functions read a notification as the service sends it and as the store holds it.

const readList = <Value>(path: string[]) => {
  const read = propIn<Value[]>(path);
  return (notification: unknown): Value[] => toArray<Value>(read(notification)) ?? [];
};

export const getNotificationId = prop<string>('_id');
export const getNotificationType = prop<NotificationType>('type');
export const getNotificationUserId = prop<string>('userId');
export const getNotificationElementId = prop<string>('elementId');
export const getNotificationTimestamp = prop<number>('timestamp');
export const getNotificationShareActorId = prop<string>('shareActorId');
/** The id of the link by which the receiver holds the board, if there is no other way in. */
export const getNotificationPermissionId = propIn<string>(['details', 'permissionId']);

export const getNotificationActorIds = readList<string>(['actorIds']);
export const getNotificationCommentThreadIds = readList<string>(['details', 'commentThreadIds']);
export const getNotificationReminders = readList<Reminder>(['details', 'reminders']);

export const isCommentNotification = (notification: unknown) =>
  getNotificationCommentThreadIds(notification).length > 0;
export const isNotificationReply = (notification: unknown) =>
  getNotificationType(notification) === NotificationType.COMMENT && Boolean(prop('isReply', notification));

export const isNotificationViewed = (notification: unknown) => Boolean(prop('viewedTimestamp', notification));
export const isNotificationObserved = (notification: unknown) => Boolean(prop('observedTimestamp', notification));
export const isNotificationElementSeen = (notification: unknown, elementId: string) =>
  Boolean(propIn(['details', 'elementChanges', elementId, 'seen'], notification));
export const isNotificationCommentSeen = (notification: unknown, commentId: string) =>
  Boolean(propIn(['details', 'commentChanges', commentId, 'seen'], notification));

/** When the task is due by the clock of this machine. */
export const getReminderDueDate = ({ dueDate, dueDay }: Reminder) => (dueDay ? Date.parse(`${dueDay}T00:00`) : dueDate);
export const hasReminderDueTime = ({ hasTime }: Reminder) => hasTime;
