import { chunk, isPlainObject, noop } from 'es-toolkit';
import { Map as ImMap } from 'immutable';
import type { QVElement } from '#common/elements/elementModel.ts';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import type { UserRecord } from '#common/users/userModel.ts';
import { isFeatureEnabledForUser } from '#common/users/utils/userPropertyUtils.ts';
import { prop, propIn } from '#common/utils/immutableHelper.ts';
import { getCurrentTime, HOUR } from '#common/utils/timeUtil.ts';
import { timeOperation } from '../../analytics/timing/analyticsTimingService.ts';
import { getCurrentUserToken } from '../../auth/authService.ts';
import { simpleDecodeJwt } from '../../auth/authTokenClientUtils.ts';
import { logger } from '../../logger/logger.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import { type PartialState, unpackState } from '../../store/packedState.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { idbKeyval } from '../../utils/services/idbKeyval.ts';
import { isServiceAnswering } from '../appServerConnectionUtil.ts';
import { getElementsFromQvObjectsIdb } from '../idb/qvObjectsIdb/qvObjectsIdb.ts';
import { clearRefusedEntry, readCacheEntry } from './cachedStateStorage.ts';
import { CACHE_VERSION, type CacheObject, hasCachedSlices } from './cacheObject.ts';
import { rebuildPersistedState } from './utils/rebuildPersistedState.ts';

const CACHE_LIFETIME = 12 * HOUR;
const RECORDS_PER_READ = 500;

const log = logger.createChannel(LoggerChannel.INSTANT_APP);

function assertCurrent(entry: Partial<CacheObject>): asserts entry is CacheObject {
  const { version, timestamp, state } = entry;
  if (!version || !timestamp || !Number.isFinite(timestamp)) throw new Error('No version & no timestamp in the cache');
  if (version !== CACHE_VERSION) throw new Error('The cached state and current app do not match');
  if (!state) throw new Error('The cache has no state');
}

function assertUsable(state: PartialState) {
  if (!hasCachedSlices(state)) throw new Error('The cached state is incomplete');

  const user = propIn<UserRecord>(['app', 'currentUser'], state);
  if (!isFeatureEnabledForUser(ExperimentId.clientLocalCache, user)) {
    throw new Error('The current user is not feature enabled for the local cache');
  }
  const claims = simpleDecodeJwt(getCurrentUserToken());
  if (!claims) throw new Error('A IndexedDB cache is available but there is no auth token');
  if (claims._id !== prop('_id', user)) {
    throw new Error("The local storage user token's user ID does not match the cached user's user ID");
  }
}

/** A snapshot is never restored with part of its elements. */
function toRestoredEntry(element: QVElement | undefined) {
  if (!element?._id || !element.elementType) throw new Error('Elements could not be found in IndexedDB');
  return [element._id, toElementRecord(element)] as const;
}

/** Reads in portions, so that the records of one are made while the database is still reading the next. */
async function readStoredElements(ids: string[]) {
  log.info('Client Persistence - Retrieving elements from qv-objects-idb', { count: ids.length });
  const readPortion = async (portion: string[]) => (await getElementsFromQvObjectsIdb(portion)).map(toRestoredEntry);
  return (await Promise.all(chunk(ids.toSorted(), RECORDS_PER_READ).map(readPortion))).flat();
}

async function restoreElements({ storedElementIds, elements }: CacheObject) {
  const entries = storedElementIds ? await readStoredElements(storedElementIds) : elements?.map(toRestoredEntry);
  if (!entries) throw new Error('The cache has no elements');
  return ImMap(entries);
}

/** Without the service there is nothing newer to show. */
async function assertFresh({ timestamp }: CacheObject) {
  if (timestamp < getCurrentTime() - CACHE_LIFETIME && (await isServiceAnswering())) {
    throw new Error('The redux store cache has expired');
  }
}

async function restoreEntry(entry: Partial<CacheObject>) {
  assertCurrent(entry);
  await assertFresh(entry);
  const slices = unpackState(entry.state);
  assertUsable(slices);
  const state = slices.set('elements', await restoreElements(entry));
  return rebuildPersistedState(state, entry.timestamp, entry.version);
}

/** Whatever is wrong with the entry, it is cleared and never tried twice. */
export async function restoreCachedReduxState(): Promise<RootState | null> {
  const start = performance.now();
  // The opening is timed beside the first read, which waits for it too.
  timeOperation('localCache.keyvalIdbInit', idbKeyval.open).catch(noop);
  const stored = await timeOperation('localCache.getCachedReduxState.cacheObjectRetrieval', readCacheEntry);
  if (stored === undefined) {
    log.info('No local cache to restore');
    return null;
  }

  try {
    const entry = isPlainObject(stored) ? stored : {};
    const state = await timeOperation('localCache.getCachedReduxState.getPersistedState', () => restoreEntry(entry));
    log.debug('Restoring from IDB cache', { time: Math.round(performance.now() - start) });
    return state;
  } catch (refusal) {
    log.warn(refusal instanceof Error ? refusal.message : 'The cached state cannot be read');
    await clearRefusedEntry(stored);
    return null;
  }
}
