import { PUSH_REGISTER_ROUTE, PUSH_UNREGISTER_ROUTE } from '#common/api/notificationsApi.ts';
import { PUSH_NOTIFICATION_SUBSCRIPTION_TYPES } from '#common/notifications/pushNotificationConstants.ts';
import { http } from '../../utils/services/http/http.ts';

type WebSubscription = { subscription: PushSubscription };

const send = async (url: string, fields: object) =>
  (await http({ method: 'POST', url, data: { ...fields, subscriptionType: PUSH_NOTIFICATION_SUBSCRIPTION_TYPES.WEB } }))
    .data;

export const registerPushSubscription = (fields: WebSubscription & { showSuccessNotification: boolean }) =>
  send(PUSH_REGISTER_ROUTE, fields);

export const unregisterPushSubscription = (fields: WebSubscription) => send(PUSH_UNREGISTER_ROUTE, fields);
