export const PUSH_NOTIFICATION_SUBSCRIPTION_TYPES = { WEB: 'WEB', APNS: 'APNS', FCM: 'FCM' } as const;
export type PushNotificationSubscriptionType = keyof typeof PUSH_NOTIFICATION_SUBSCRIPTION_TYPES;

/** The messages by which the service worker asks a page for something. */
export const PUSH_NOTIFICATION_MESSAGE_TYPES = { NAVIGATE_TO: 'NAVIGATE_TO' } as const;
export type PushNotificationMessage = { type: keyof typeof PUSH_NOTIFICATION_MESSAGE_TYPES; url: string };
