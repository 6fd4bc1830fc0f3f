import type { ElementType } from '#common/elements/elementTypes.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { getNotificationElementChangeElementTypes } from '#common/notifications/notificationEntryElementChangeUtils.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { type IconName, isIconName } from '../../../../../components/icons/iconSets.ts';

const KIND_ICONS: Record<Exclude<NotificationType, 'BOARD_UPDATE'>, IconName | undefined> = {
  COMMENT: 'notification-comment',
  MENTION: 'notification-mention',
  ASSIGNMENT: 'notification-task-update',
  REACTION: 'notification-reaction',
  SHARE: 'notification-share',
  SHARE_REMINDER: 'notification-share',
  UNSHARE: 'notification-unshare',
  BOARD_VIEW: 'notification-viewed',
  BOARD_TASKS_UPDATE: 'notification-task-update',
  BOARD_TASKS_REMINDER: undefined,
  NEW_TEMPLATE: undefined,
};

/** The types that show the picture of another one. */
const STAND_INS: Partial<Record<ElementType, IconName>> = {
  ANNOTATION: 'notification-sketch',
  COMMENT_THREAD: 'notification-comment',
  TASK_LIST: 'notification-task',
};

export function getElementTypeIcon(type: ElementType): IconName {
  const name = `notification-${type.toLowerCase()}`;
  return STAND_INS[type] ?? (isIconName(name) ? name : 'notification-card');
}

/** An update shows the type of its elements, if they are all of one. */
export function getKindIcon(notification: Notification) {
  if (notification.type !== NotificationType.BOARD_UPDATE) return KIND_ICONS[notification.type];
  const types = getNotificationElementChangeElementTypes({ notification });
  return types.length === 1 ? getElementTypeIcon(types[0]) : undefined;
}
