import { delay } from '#common/utils/lib/delay.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { timeOperation } from '../../analytics/timing/analyticsTimingService.ts';
import { getCurrentUserToken } from '../../auth/authService.ts';
import { shouldDisableCache } from '../../debug/debugUtil.ts';
import { logger } from '../../logger/logger.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import { isDesktopApp } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import type { RootState } from '../../store/storeTypes.ts';
import {
  getAppLocalCacheResetLocalStorage,
  setAppLocalCacheResetLocalStorage,
} from '../appLocalCacheStorageService.ts';
import { isServiceAnswering } from '../appServerConnectionUtil.ts';
import { clearStoredElements } from '../persistence/clearStoredElements.ts';
import { clearCachedReduxState, localCacheSupported } from './cachedStateStorage.ts';
import { restoreCachedReduxState } from './restoreCachedReduxState.ts';

const RESTORE_TIME_LIMIT = 2 * SECOND;
/** The limit while the service is away, when nothing else could be shown. */
const LONGEST_RESTORE = 20 * SECOND;

/** Pages where somebody else may sign in, who must not inherit a store full of the former user's boards. */
const SIGN_IN_PATHS: string[] = [
  ROUTE_PATHS.LOGIN,
  ROUTE_PATHS.LOGIN_SUCCESS,
  ROUTE_PATHS.REGISTER,
  ROUTE_PATHS.REGISTER_SUCCESS,
];

const log = logger.createChannel(LoggerChannel.INSTANT_APP);

/** A request for a reset stands over until there is a service to start anew from. */
async function takeResetRequest() {
  if (getAppLocalCacheResetLocalStorage() !== 'true' || !(await isServiceAnswering())) return false;
  setAppLocalCacheResetLocalStorage('false');
  return true;
}

/** A forced reload passes the service worker by, which is the only way to tell it from an ordinary one. */
const isForcedReload = () =>
  !isDesktopApp(platformSingleton) && 'serviceWorker' in navigator && !navigator.serviceWorker.controller;

const isSignInPage = () => SIGN_IN_PATHS.includes(location.pathname.replace(/\/$/, ''));

async function restoreInTime() {
  const restoring = restoreCachedReduxState();
  const isLate = await Promise.race([restoring.then(() => false), delay(RESTORE_TIME_LIMIT).then(() => true)]);
  if (isLate && (await isServiceAnswering())) return null;
  return Promise.race([restoring, delay(LONGEST_RESTORE).then(() => null)]);
}

/** The state that the last pages left behind, if it is this user's and can be had in time. Never rejects. */
export async function getCachedReduxState(): Promise<RootState | undefined> {
  logger
    .createChannel(LoggerChannel.PLATFORM_SUPPORT)
    .info(`Local cache - ${localCacheSupported ? 'initialising' : 'not enabled'}`);
  log.info('getCachedReduxState - start');
  if (!localCacheSupported) {
    log.info('Not supported in this browser');
    return undefined;
  }

  const isSignedOut = !getCurrentUserToken();
  // A page that was closed right after the sign-out may have left the elements behind.
  if (isSignedOut) void clearStoredElements();

  if ((await takeResetRequest()) || isForcedReload() || isSignedOut || shouldDisableCache()) {
    log.info(isForcedReload() ? 'Force resetting local cache' : 'Resetting the redux store cache');
    void clearCachedReduxState();
    return undefined;
  }
  if (isSignInPage()) return undefined;
  // The desktop window starts from the shell's state, which a new shell has from the service.
  if (isDesktopApp(platformSingleton) && (await isServiceAnswering())) return undefined;

  return (await timeOperation('localCache.getCachedReduxState', restoreInTime)) ?? undefined;
}
