import { manuallyReportError } from '../analytics/errorReporting.ts';
import { registerMobilePushSubscription } from '../notifications/push/mobileNotificationsService.ts';
import { getPushNotificationSubscriptionType } from '../notifications/push/mobileNotificationsUtils.ts';
import { hostGlobals } from '../platform/environment.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import type { NativeBridge } from './nativeListeners.ts';

const reportFailure = (error: unknown) =>
  manuallyReportError({ errorMessage: 'Failed to register for push notifications', error });

async function registerDeviceToken(deviceToken: string) {
  const subscriptionType = getPushNotificationSubscriptionType(hostGlobals.Capacitor?.getPlatform());
  await registerMobilePushSubscription(deviceToken, subscriptionType);
  await getNativePlugin('NotificationsPlugin')?.pushNotificationRegistrationSuccessful();
}

/** The device is asked for its token only once the listener stands, so that none is lost. */
export const addListenerForPushNotificationRegistration: NativeBridge = () => {
  const plugin = getNativePlugin('NotificationsPlugin');
  const listening = plugin?.addListener('registerToken', ({ token }) =>
    registerDeviceToken(token).catch(reportFailure),
  );
  listening?.then(() => plugin?.registerPushNotificationsOnDevice()).catch(reportFailure);
  return [listening];
};
