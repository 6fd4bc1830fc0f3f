import { isPlainObject, mergeWith } from 'es-toolkit';
import { Map as ImMap } from 'immutable';
import { APP_VERSION } from '#common/config/clientConfig.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { toPlainElement } from '#common/elements/elementRecord.ts';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { type Packed, type PartialState, packState } from '../../store/packedState.ts';
import type { RootState, SlicePath } from '../../store/storeTypes.ts';
import { isPersistenceLayerEnabled } from '../persistence/utils/persistenceLayerSupport.ts';

export type CacheObject = {
  version: string;
  timestamp: number;
  state: Packed;
  /** With the element database, the records are there and only their ids are here. */
  storedElementIds?: string[];
  elements?: QVElement[];
};

/** The bundle's file name holds a hash of its code: with a service at hand, no build reads what another one has written. */
export const CACHE_VERSION = `${APP_VERSION}+${import.meta.url.split('/').pop()}`;

type CachedSlice = {
  path: string[];
  /** How deep in it the entries stand of which one page holds these and another those. With 0 the latest slice counts. */
  entryDepth: number;
};

/**
 * What the service has told, besides the elements. What the user was in the middle of, the client id, the undo
 * history and the start-up steps belong to one page, and start anew with the next.
 */
const CACHED_SLICES: CachedSlice[] = [
  { path: ['permissions'], entryDepth: 2 },
  { path: ['comments'], entryDepth: 1 },
  { path: ['users'], entryDepth: 1 },
  { path: ['canvasOrder'], entryDepth: 1 },
  { path: ['asyncResources'], entryDepth: 2 },
  { path: ['app', 'currentUser'], entryDepth: 0 },
  { path: ['app', 'boardSummaries'], entryDepth: 2 },
  { path: ['app', 'boardHierarchies'], entryDepth: 1 },
  { path: ['app', 'navigationHistory'], entryDepth: 1 },
] satisfies (CachedSlice & { path: SlicePath })[];

const CONVERSION_TIME_LIMIT = SECOND;

export class ConversionTimeViolationError extends Error {
  readonly code = 'CONVERSION_TIME_EXCEEDED';
}

export const hasCachedStateChanged = (before: RootState, after: RootState) =>
  before !== after &&
  (getElements(before) !== getElements(after) ||
    CACHED_SLICES.some(({ path }) => before.getIn(path) !== after.getIn(path)));

const isSlice = (value: unknown) => ImMap.isMap(value) || isPlainObject(value);

export const hasCachedSlices = (state: PartialState) => CACHED_SLICES.every(({ path }) => isSlice(state.getIn(path)));

function joinEntries(later: unknown, earlier: unknown, entryDepth: number): unknown {
  if (entryDepth === 0) return later;
  const join = (ofEarlier: unknown, ofLater: unknown) => joinEntries(ofLater, ofEarlier, entryDepth - 1);
  if (ImMap.isMap(later) && ImMap.isMap(earlier)) return earlier.mergeWith(join, later);
  if (isPlainObject(later) && isPlainObject(earlier)) return mergeWith({ ...earlier }, later, join);
  return later;
}

/** All that several pages held, the latest of them first. */
export const joinCachedStates = ([latest, ...earlier]: RootState[]): RootState | undefined =>
  earlier.reduce(
    (joined, state) =>
      [...CACHED_SLICES, { path: ['elements'], entryDepth: 1 }].reduce(
        (next, { path, entryDepth }) =>
          next.setIn(path, joinEntries(next.getIn(path), state.getIn(path), entryDepth)) as RootState,
        joined,
      ),
    latest,
  );

const describeElements = (state: RootState) =>
  isPersistenceLayerEnabled(state)
    ? { storedElementIds: [...getElements(state).keys()] }
    : { elements: [...getElements(state).values()].map(toPlainElement) };

export function buildCacheObject(state: RootState): CacheObject {
  const timestamp = getCurrentTime();
  const slices = CACHED_SLICES.reduce<PartialState>((taken, { path }) => taken.setIn(path, state.getIn(path)), ImMap());
  const entry = { version: CACHE_VERSION, timestamp, state: packState(slices), ...describeElements(state) };

  const duration = getCurrentTime() - timestamp;
  if (duration > CONVERSION_TIME_LIMIT) throw new ConversionTimeViolationError(`The conversion took ${duration} ms`);
  return entry;
}
