import { PUSH_REGISTER_ROUTE } from '#common/api/notificationsApi.ts';
import { manuallyReportError } from '../analytics/errorReporting.ts';
import { hostGlobals } from '../platform/environment.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import { http } from '../utils/services/http/http.ts';
import type { NativeBridge } from './nativeListeners.ts';

const SUBSCRIPTION_TYPES: Partial<Record<string, string>> = { ios: 'APNS', android: 'FCM' };

const reportFailure = (error: unknown) =>
  manuallyReportError({ errorMessage: 'Failed to register for push notifications', error });

async function registerDeviceToken(deviceToken: string) {
  const subscriptionType = SUBSCRIPTION_TYPES[hostGlobals.Capacitor?.getPlatform?.() ?? ''] ?? 'WEB';
  await http({ method: 'POST', url: PUSH_REGISTER_ROUTE, data: { deviceToken, subscriptionType } });
  await getNativePlugin('NotificationsPlugin')?.pushNotificationRegistrationSuccessful();
}

/** The device is asked for its token only once the listener stands, so that none is lost. */
export const attachPushRegistration: NativeBridge = () => {
  const plugin = getNativePlugin('NotificationsPlugin');
  const listening = plugin?.addListener('registerToken', ({ token }) =>
    registerDeviceToken(token).catch(reportFailure),
  );
  listening?.then(() => plugin?.registerPushNotificationsOnDevice()).catch(reportFailure);
  return [listening];
};
