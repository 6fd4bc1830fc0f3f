import { PUSH_REGISTER_ROUTE } from '#common/api/notificationsApi.ts';
import type { PushNotificationSubscriptionType } from '#common/notifications/pushNotificationConstants.ts';
import { http } from '../../utils/services/http/http.ts';

export const registerMobilePushSubscription = async (
  deviceToken: string,
  subscriptionType: PushNotificationSubscriptionType,
) => (await http({ method: 'POST', url: PUSH_REGISTER_ROUTE, data: { deviceToken, subscriptionType } })).data;
