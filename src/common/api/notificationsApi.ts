import type { Notification } from '../notifications/notificationModel.ts';

export const NOTIFICATIONS_ROUTE = 'notifications';

/** Newest first. `hasMore` says that older ones exist. */
export type NotificationsResponse = { notifications: Notification[]; hasMore: boolean };

export const PUSH_REGISTER_ROUTE = 'notifications/push/register';
export const PUSH_UNREGISTER_ROUTE = 'notifications/push/unregister';
export const PUSH_NOTIFICATION_SUBSCRIPTION_TYPES = ['WEB', 'APNS', 'FCM'] as const;
