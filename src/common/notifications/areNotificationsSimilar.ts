import { isEqual } from 'es-toolkit';
import { NotificationType } from './notificationConstants.ts';
import {
  getNotificationCommentThreadIds,
  getNotificationElementId,
  getNotificationType,
  getNotificationUserId,
  isNotificationReply,
} from './notificationPropertyUtils.ts';

const MERGEABLE_TYPES = new Set<NotificationType>([
  NotificationType.ASSIGNMENT,
  NotificationType.BOARD_VIEW,
  NotificationType.BOARD_UPDATE,
  NotificationType.BOARD_TASKS_UPDATE,
  NotificationType.BOARD_TASKS_REMINDER,
  NotificationType.SHARE_REMINDER,
  NotificationType.REACTION,
]);

const areUserIdAndElementIdEqual = (a: unknown, b: unknown) =>
  getNotificationUserId(a) === getNotificationUserId(b) && getNotificationElementId(a) === getNotificationElementId(b);

/** Replies are told for each thread, so that each keeps its way there. */
const areCommentNotificationsMergeable = (a: unknown, b: unknown) =>
  areUserIdAndElementIdEqual(a, b) &&
  ((!isNotificationReply(a) && !isNotificationReply(b)) ||
    isEqual(getNotificationCommentThreadIds(a), getNotificationCommentThreadIds(b)));

/** Whether the two say the same thing, so that one can stand for both. */
export function areNotificationsSimilar(a: unknown, b: unknown) {
  const type = getNotificationType(a);
  if (!type || type !== getNotificationType(b)) return false;
  if (type === NotificationType.COMMENT) return areCommentNotificationsMergeable(a, b);
  return MERGEABLE_TYPES.has(type) && areUserIdAndElementIdEqual(a, b);
}
