import { chunk, compact, isPlainObject, noop } from 'es-toolkit';
import { Map as ImMap } from 'immutable';
import type { QVElement } from '#common/elements/elementModel.ts';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import type { UserRecord } from '#common/users/userModel.ts';
import { isFeatureEnabledForUser } from '#common/users/utils/userPropertyUtils.ts';
import { prop, propIn } from '#common/utils/immutableHelper.ts';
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
import { clearRefusedEntry, readCacheEntries, type StoredEntry } from './cachedStateStorage.ts';
import { CACHE_VERSION, type CacheObject, hasCachedSlices, joinCachedStates } from './cacheObject.ts';
import { rebuildPersistedState } from './utils/rebuildPersistedState.ts';

const RECORDS_PER_READ = 500;

const log = logger.createChannel(LoggerChannel.INSTANT_APP);

const getTimeSince = (start: number) => Math.round(performance.now() - start);

function assertWhole(entry: Partial<CacheObject>): asserts entry is CacheObject {
  const { version, timestamp, state } = entry;
  if (!version || !timestamp || !Number.isFinite(timestamp)) throw new Error('No version & no timestamp in the cache');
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
  const start = performance.now();
  const readPortion = async (portion: string[]) => (await getElementsFromQvObjectsIdb(portion)).map(toRestoredEntry);
  const entries = (await Promise.all(chunk(ids.toSorted(), RECORDS_PER_READ).map(readPortion))).flat();
  log.info('Client Persistence - Finished retrieving elements from qv-objects-idb', { time: getTimeSince(start) });
  return entries;
}

async function restoreElements({ storedElementIds, elements }: CacheObject) {
  const entries = storedElementIds ? await readStoredElements(storedElementIds) : elements?.map(toRestoredEntry);
  if (!entries) throw new Error('The cache has no elements');
  return ImMap(entries);
}

/**
 * Without the service there is nothing newer to show. Right after an update, the page that opens then is often of another
 * build than the one that has left the snapshot. Its age says nothing against it: all of it is refreshed, and a weak line
 * may go after the first answer.
 */
async function assertReadable({ version }: CacheObject) {
  if (version !== CACHE_VERSION && (await isServiceAnswering()))
    throw new Error('The cached state and current app do not match');
}

async function restoreEntry(entry: Partial<CacheObject>) {
  assertWhole(entry);
  await assertReadable(entry);
  const slices = unpackState(entry.state);
  assertUsable(slices);
  const state = slices.set('elements', await restoreElements(entry));
  return rebuildPersistedState(state, entry.timestamp, entry.version);
}

/** Whatever is wrong with an entry, it is cleared and never tried twice. */
async function restoreOrClear(stored: StoredEntry) {
  try {
    return await restoreEntry(isPlainObject(stored.entry) ? stored.entry : {});
  } catch (refusal) {
    log.warn(refusal instanceof Error ? refusal.message : 'The cached state cannot be read');
    await clearRefusedEntry(stored);
    return undefined;
  }
}

/** What the user's pages held last, all together. */
export async function restoreCachedReduxState(): Promise<RootState | null> {
  log.info('Starting restore from cache');
  const start = performance.now();
  // The opening is timed beside the first read, which waits for it too.
  timeOperation('localCache.keyvalIdbInit', idbKeyval.open).catch(noop);
  const stored = await timeOperation('localCache.getCachedReduxState.cacheObjectRetrieval', readCacheEntries);
  log.info(stored.length > 0 ? 'Retrieved cache object' : 'No local cache to restore');
  const states = await timeOperation('localCache.getCachedReduxState.getPersistedState', () =>
    Promise.all(stored.map(restoreOrClear)),
  );
  const restored = joinCachedStates(compact(states));
  if (restored) log.debug('Restoring from IDB cache', { time: getTimeSince(start) });
  return restored ?? null;
}
