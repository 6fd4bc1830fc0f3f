import type { Notification } from '../notifications/notificationModel.ts';

export const NOTIFICATIONS_ROUTE = 'notifications';

/** Newest first. `hasMore` says that older ones exist. */
export type NotificationsResponse = { notifications: Notification[]; hasMore: boolean };
