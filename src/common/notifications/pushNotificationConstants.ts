export const PUSH_NOTIFICATION_SUBSCRIPTION_TYPES = { WEB: 'WEB', APNS: 'APNS', FCM: 'FCM' } as const;
export type PushNotificationSubscriptionType = keyof typeof PUSH_NOTIFICATION_SUBSCRIPTION_TYPES;
