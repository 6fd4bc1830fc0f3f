import type { Notification } from '../notifications/notificationModel.ts';

export const NOTIFICATIONS_ROUTE = 'notifications';

/** Asks for notifications between two times, both left out, or by id. */
export type NotificationsQuery = { after?: number; before?: number; ids?: string };

/** The notifications, the newest first. `hasMore` says that older ones exist. */
export type NotificationsResponse = { notifications: Notification[]; hasMore: boolean };

export const PUSH_REGISTER_ROUTE = 'notifications/push/register';
export const PUSH_UNREGISTER_ROUTE = 'notifications/push/unregister';
