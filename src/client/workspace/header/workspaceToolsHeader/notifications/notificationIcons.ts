/*
 * Chooses icon names for notifications and for element types through two partial lookup tables.
 */
import type { ElementType } from '#common/elements/elementTypes.ts';
import { getSingleChangedType } from '#common/notifications/notificationChanges.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import type { IconName } from '../../../../components/icons/iconSets.ts';

/**
 * Kinds without an entry, such as BOARD_TASKS_REMINDER, yield undefined, so callers of getKindIcon
 * must cope with having no icon. BOARD_UPDATE is absent because its icon depends on the elements.
 */
const KIND_ICONS: Partial<Record<NotificationType, IconName>> = {
  COMMENT: 'notification-comment',
  MENTION: 'notification-mention',
  ASSIGNMENT: 'notification-task-update',
  REACTION: 'notification-reaction',
  SHARE: 'notification-share',
  SHARE_REMINDER: 'notification-share',
  UNSHARE: 'notification-unshare',
  BOARD_VIEW: 'notification-viewed',
  BOARD_TASKS_UPDATE: 'notification-task-update',
};

const ELEMENT_ICONS: Partial<Record<ElementType, IconName>> = {
  BOARD: 'notification-board',
  COLOR_SWATCH: 'notification-color_swatch',
  DOCUMENT: 'notification-document',
  FILE: 'notification-file',
  IMAGE: 'notification-image',
  LINK: 'notification-link',
  TABLE: 'notification-table',
};

/**
 * Answers an icon for each type: IMAGE gives 'notification-image', and a type missing from the
 * table falls back to the card.
 */
export const getElementTypeIcon = (type: ElementType) => ELEMENT_ICONS[type] ?? 'notification-card';

/** An update shows the type of its elements, if they are all of one. */
export function getKindIcon(notification: Notification) {
  if (notification.type !== NotificationType.BOARD_UPDATE) return KIND_ICONS[notification.type];
  const type = getSingleChangedType(notification);
  // Without a single common type the empty result is passed on, rather than letting the card
  // fallback claim one.
  return type && getElementTypeIcon(type);
}
