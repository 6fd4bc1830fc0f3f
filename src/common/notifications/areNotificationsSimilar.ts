import { isEqual } from 'es-toolkit';
import { NotificationType } from './notificationConstants.ts';
import type { Notification } from './notificationModel.ts';

const MERGEABLE_TYPES = new Set<NotificationType>([
  NotificationType.ASSIGNMENT,
  NotificationType.BOARD_VIEW,
  NotificationType.BOARD_UPDATE,
  NotificationType.BOARD_TASKS_UPDATE,
  NotificationType.BOARD_TASKS_REMINDER,
  NotificationType.SHARE_REMINDER,
  NotificationType.REACTION,
  NotificationType.COMMENT,
]);

/** Whether the two say the same thing, so that one can stand for both. */
export function areNotificationsSimilar(a: Notification, b: Notification) {
  if (a.type !== b.type || !MERGEABLE_TYPES.has(a.type)) return false;
  if (a.userId !== b.userId || a.elementId !== b.elementId) return false;

  const isReply = a.type === NotificationType.COMMENT && (a.isReply || b.isReply);
  return !isReply || isEqual(a.details?.commentThreadIds, b.details?.commentThreadIds);
}
