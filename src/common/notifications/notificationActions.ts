/*
 * Builds plain action objects for adding or removing the notifications of one user.
 */
import { NOTIFICATIONS_ADD_OR_UPDATE, NOTIFICATIONS_REMOVE } from './notificationConstants.ts';
import type { Notification } from './notificationModel.ts';

export type NotificationBatch = Notification[] | Record<string, Notification>;

export const addOrUpdateNotifications = (fields: { userId: string; notifications: NotificationBatch }) =>
  ({ type: NOTIFICATIONS_ADD_OR_UPDATE, ...fields }) as const;

/**
 * `sync` is set after the spread, so a missing or undefined value becomes true and an explicit
 * false is kept.
 */
export const removeNotifications = (fields: { userId: string; notificationIds: string[]; sync?: boolean }) =>
  ({ type: NOTIFICATIONS_REMOVE, ...fields, sync: fields.sync ?? true }) as const;
