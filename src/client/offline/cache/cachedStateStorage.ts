import { findUnserializablePaths } from '#common/utils/collectionUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { isDebugEnabled } from '../../debug/debugUtil.ts';
import { logger } from '../../logger/logger.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { idbKeyval } from '../../utils/services/idbKeyval.ts';
import { buildCacheObject, type CacheObject } from './cacheObject.ts';

const CACHED_STATE_KEY = 'cachedState';

export const localCacheSupported = platformSingleton.features.supportsIndexedDb;

const log = logger.createChannel(LoggerChannel.INSTANT_APP);

let hasReportedWriteFailure = false;

const reportWarning = (message: string, error: unknown) =>
  manuallyReportError({ errorMessage: `[instant-app] ${message}`, level: ROLLBAR_LEVELS.WARNING, error });

/** An entry that cannot be read counts as none. */
export const readCacheEntry = () =>
  idbKeyval
    .get(CACHED_STATE_KEY)
    .catch((error) => reportWarning('Failed to retrieve redux state from Indexed DB', error));

export async function clearCachedReduxState() {
  await idbKeyval.del(CACHED_STATE_KEY).catch((error) => reportWarning('Failed to clear the redux state', error));
}

/** A restore that was given up may come to its verdict when the running page has already saved a good entry. */
export async function clearRefusedEntry(refused: unknown) {
  if (Object.is(prop('timestamp', await readCacheEntry()), prop('timestamp', refused))) await clearCachedReduxState();
}

function reportWriteFailure(error: unknown, entry: CacheObject) {
  log.error('Failed to set redux state to Indexed DB');
  if (hasReportedWriteFailure) return;
  hasReportedWriteFailure = true;

  if (error instanceof Error && error.name === 'DataCloneError') {
    const custom = { unserializeablePaths: findUnserializablePaths(entry) };
    manuallyReportError({ errorMessage: '[instant-app] Failed to serialise cache object', error, custom });
  } else {
    manuallyReportError({ errorMessage: '[instant-app] Failed to set redux state to Indexed DB', error });
  }
}

/** Rejects only when the entry cannot be built. */
export async function setCachedReduxState(state: RootState) {
  const start = performance.now();
  const entry = buildCacheObject(state);
  await idbKeyval.set(CACHED_STATE_KEY, entry).catch((error) => reportWriteFailure(error, entry));
  if (isDebugEnabled()) performance.measure('localCache-setCachedReduxState', { start });
}
