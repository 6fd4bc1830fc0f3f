/*
 * Sets up the service worker for production builds on platforms that can use one, and lets its
 * notification messages navigate the app. Registration starts after a second and then waits for an
 * idle moment. Failures are logged and do not reach the caller, so the app runs on without a
 * worker.
 */
import {
  PUSH_NOTIFICATION_MESSAGE_TYPES,
  type PushNotificationMessage,
} from '#common/notifications/pushNotificationConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { logger } from './logger/logger.ts';
import { LoggerChannel } from './logger/loggerConstants.ts';
import { isHashHistoryPlatform, isPlatformIframe } from './platform/platformDetailsUtils.ts';
import { platformSingleton } from './platform/platformSingleton.ts';
import { captureInstallPrompt } from './pwaApp/installPrompt.ts';
import { navigateToUrl } from './routing/navigationActions.ts';
import type { AppStore } from './store/createAppStore.ts';
import { rIC } from './utils/rIC.ts';

const SERVICE_WORKER_PATH = '/service-worker.js';

const log = logger.createChannel(LoggerChannel.SERVICE_WORKER_REGISTRATION);

/** The desktop window gets its page from the shell, a frame may be denied a worker, and `npm run dev` builds none. */
const getIsServiceWorkerAvailable = () =>
  platformSingleton.features.supportsServiceWorker &&
  !isHashHistoryPlatform(platformSingleton) &&
  !isPlatformIframe(platformSingleton) &&
  import.meta.env.PROD;

async function register({ dispatch }: AppStore) {
  // Attached before registering, because a worker from an earlier visit may already control the
  // page and send messages.
  navigator.serviceWorker.addEventListener('message', ({ data }: MessageEvent<PushNotificationMessage>) => {
    // Messages of other types are ignored.
    if (data.type === PUSH_NOTIFICATION_MESSAGE_TYPES.NAVIGATE_TO) dispatch(navigateToUrl(data.url));
  });
  try {
    const registration = await navigator.serviceWorker.register(SERVICE_WORKER_PATH, { scope: '/' });
    log.info('%cSuccessfully registered', 'color: green', registration);
  } catch (error) {
    // Nobody awaits this function, so an error that escaped would become an unhandled rejection.
    log.error('Registration failed', error);
  }
}

export function registerServiceWorker(store: AppStore) {
  // Comes before the availability check, so it also runs where no worker will be registered.
  captureInstallPrompt();
  const isAvailable = getIsServiceWorkerAvailable();
  logger
    .createChannel(LoggerChannel.PLATFORM_SUPPORT)
    .info(`Service worker - ${isAvailable ? 'registering' : 'not enabled'}`);
  if (!isAvailable) return log.warn('Not available in this browser');
  log.info('%cAvailable and will be registered', 'color: blue');

  // A new worker downloads the whole build, which must not hold up the first board.
  setTimeout(() => rIC(() => register(store)), SECOND);
}
