import { once, orderBy } from 'es-toolkit';
import { findUnserializablePaths } from '#common/utils/collectionUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { isDebugEnabled } from '../../debug/debugUtil.ts';
import { logger } from '../../logger/logger.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { idbKeyval } from '../../utils/services/idbKeyval.ts';
import { PAGE_ID } from '../unsaved/openPages.ts';
import { buildCacheObject, type CacheObject } from './cacheObject.ts';

const KEY_PREFIX = 'cachedState';
/** Each page has an entry of its own: the next start needs the boards of all that were open, and not of the last alone. */
const OWN_KEY = `${KEY_PREFIX} ${PAGE_ID}`;
const START_TIME = getCurrentTime();

export const localCacheSupported = platformSingleton.features.supportsIndexedDb;

const log = logger.createChannel(LoggerChannel.INSTANT_APP);

let hasReportedWriteFailure = false;

const reportWarning = (message: string, error: unknown) =>
  manuallyReportError({ errorMessage: `[instant-app] ${message}`, level: ROLLBAR_LEVELS.WARNING, error });

const findKeys = async () => (await idbKeyval.keys()).filter((key) => key.startsWith(KEY_PREFIX));

export type StoredEntry = { key: string; entry: unknown };

const getTimestamp = ({ entry }: StoredEntry) => Number(prop('timestamp', entry));

/** What the pages of this browser have saved, the latest first. Entries that cannot be read count as none. */
export async function readCacheEntries(): Promise<StoredEntry[]> {
  try {
    const entries = (await findKeys()).map(async (key) => ({ key, entry: await idbKeyval.get(key) }));
    return orderBy(await Promise.all(entries), [getTimestamp], ['desc']);
  } catch (error) {
    log.error('Failed to retrieve redux state from Indexed DB', error);
    reportWarning('Failed to retrieve redux state from Indexed DB', error);
    return [];
  }
}

const reportClearing = (error: unknown) => reportWarning('Failed to clear the redux state', error);

export async function clearCachedReduxState() {
  for (const key of await findKeys().catch(() => [])) await idbKeyval.del(key).catch(reportClearing);
}

async function removeEntries(isDue: (stored: StoredEntry) => boolean) {
  for (const stored of await readCacheEntries())
    if (isDue(stored)) await idbKeyval.del(stored.key).catch(reportClearing);
}

/** A restore that was given up may come to its verdict when a running page has already saved a good entry. */
export const clearRefusedEntry = (refused: StoredEntry) =>
  removeEntries((stored) => stored.key === refused.key && Object.is(getTimestamp(stored), getTimestamp(refused)));

/** This page has started from them, or has emptied the element database, on which they are built. */
const removeEarlierEntries = once(() => removeEntries((stored) => !(getTimestamp(stored) >= START_TIME)));

function reportUnserializable(error: Error, entry: CacheObject) {
  try {
    const custom = { unserializeablePaths: findUnserializablePaths(entry) };
    log.error('Failed to serialise cache object', custom);
    manuallyReportError({ errorMessage: '[instant-app] Failed to serialise cache object', error, custom });
  } catch (searchError) {
    log.error('Failed to log unserializable paths', searchError);
    manuallyReportError({ errorMessage: '[instant-app] Failed to log unserializable paths', error: searchError });
  }
}

function reportWriteFailure(error: unknown, entry: CacheObject) {
  log.error('Failed to set redux state to Indexed DB', error);
  if (hasReportedWriteFailure) return;
  hasReportedWriteFailure = true;

  if (error instanceof Error && error.name === 'DataCloneError') {
    reportUnserializable(error, entry);
  } else {
    manuallyReportError({ errorMessage: '[instant-app] Failed to set redux state to Indexed DB', error });
  }
}

/** Rejects only when the entry cannot be built. */
export async function setCachedReduxState(state: RootState) {
  const start = performance.now();
  const entry = buildCacheObject(state);
  try {
    await idbKeyval.set(OWN_KEY, entry);
    await removeEarlierEntries();
  } catch (error) {
    reportWriteFailure(error, entry);
  }
  if (isDebugEnabled()) performance.measure('localCache-setCachedReduxState', { start });
}
