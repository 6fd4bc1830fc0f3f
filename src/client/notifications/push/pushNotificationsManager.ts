import { logger } from '../../logger/logger.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import { isPlatformIframe, isPlatformPhone, isPlatformTablet } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { urlBase64ToUint8Array } from '../../utils/services/file/urlBase64ToUint8Array.ts';
import { NOTIFICATION_PERMISSIONS } from './pushNotificationsConstants.ts';
import { registerPushSubscription } from './pushNotificationsService.ts';

const log = logger.createChannel(LoggerChannel.SERVICE_WORKER_PUSH_NOTIFICATION_MANAGER);

/** Phones and tablets let no page show a notification, and browsers let no frame ask. */
const UNSUPPORTED = [isPlatformPhone, isPlatformTablet, isPlatformIframe];

/** Nothing where there are no desktop notifications. */
export const getPushNotificationsPermission = () =>
  'Notification' in window && window.isSecureContext && !UNSUPPORTED.some((test) => test(platformSingleton))
    ? Notification.permission
    : undefined;

async function subscribe({ pushManager }: ServiceWorkerRegistration, applicationServerKey: BufferSource) {
  const options = { userVisibleOnly: true, applicationServerKey };
  const former = await pushManager.getSubscription();
  return pushManager.subscribe(options).catch(async (error) => {
    if (!former) throw error;
    // The former subscription was made for a service with other keys.
    await former.unsubscribe();
    return pushManager.subscribe(options);
  });
}

/**
 * Lets the service reach this browser while no page is open. It does not reject: without a network, or in a browser
 * that has no push service, notifications appear as long as a page is open.
 */
export async function receivePushMessages({ showSuccessNotification = false } = {}) {
  const key = urlBase64ToUint8Array(getClientConfig().push?.publicKey ?? '');
  if (!key?.length || !navigator.serviceWorker) return;
  try {
    const subscription = await subscribe(await navigator.serviceWorker.ready, key);
    await registerPushSubscription({ subscription, showSuccessNotification });
  } catch (error) {
    log.warn('No push messages will come', error);
  }
}

/** Does not wait for the subscription, for which the browser may have to contact a distant service. */
export async function requestPushNotificationsPermission() {
  if ((await Notification.requestPermission()) === NOTIFICATION_PERMISSIONS.granted)
    void receivePushMessages({ showSuccessNotification: true });
}
