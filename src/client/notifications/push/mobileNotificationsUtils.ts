import {
  PUSH_NOTIFICATION_SUBSCRIPTION_TYPES,
  type PushNotificationSubscriptionType,
} from '#common/notifications/pushNotificationConstants.ts';

const { WEB, APNS, FCM } = PUSH_NOTIFICATION_SUBSCRIPTION_TYPES;
const SUBSCRIPTION_TYPES: Partial<Record<string, PushNotificationSubscriptionType>> = { ios: APNS, android: FCM };

export const getPushNotificationSubscriptionType = (platformName = '') => SUBSCRIPTION_TYPES[platformName] ?? WEB;
