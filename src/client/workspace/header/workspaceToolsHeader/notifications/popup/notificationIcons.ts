import { type IconName, isIconName } from '#client/components/icons/iconSets.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { getNotificationElementChangeElementTypes } from '#common/notifications/notificationEntryElementChangeUtils.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';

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

/** Answers nothing when the elements are of several types. */
export function getChangedTypeIcon(notification: Notification) {
  const types = getNotificationElementChangeElementTypes({ notification });
  return types.length === 1 ? getElementTypeIcon(types[0]) : undefined;
}
