import { isPlatformIframe, isPlatformPhone, isPlatformTablet } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { urlBase64ToUint8Array } from '../../utils/services/file/urlBase64ToUint8Array.ts';
import { NOTIFICATION_PERMISSIONS } from './pushNotificationsConstants.ts';
import { registerPushSubscription } from './pushNotificationsService.ts';

/** Phones and tablets let no page show a notification, and browsers let no frame ask. */
const UNSUPPORTED = [isPlatformPhone, isPlatformTablet, isPlatformIframe];

/** Nothing where there are no desktop notifications. */
export const getPushNotificationsPermission = () =>
  'Notification' in window && window.isSecureContext && !UNSUPPORTED.some((test) => test(platformSingleton))
    ? Notification.permission
    : undefined;

/** Without a key, which is the default, no push service is ever contacted. */
async function subscribe() {
  const publicKey = getClientConfig().push?.publicKey;
  const registration = publicKey && (await navigator.serviceWorker?.getRegistration());
  if (!registration) return;
  const applicationServerKey = urlBase64ToUint8Array(publicKey);
  const subscription = await registration.pushManager.subscribe({ userVisibleOnly: true, applicationServerKey });
  await registerPushSubscription({ subscription });
}

export async function requestPushNotificationsPermission() {
  if ((await Notification.requestPermission()) === NOTIFICATION_PERMISSIONS.granted) await subscribe();
}
