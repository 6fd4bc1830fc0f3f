import { isPlainObject } from 'es-toolkit';
import { Map as ImMap } from 'immutable';
import { APP_VERSION } from '#common/config/clientConfig.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import { getCurrentTime, SECOND } from '#common/utils/timeUtil.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { PlainState } from '../../store/plainState.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { isPersistenceLayerEnabled } from '../persistence/utils/persistenceLayerSupport.ts';

export type CacheObject = {
  version: string;
  timestamp: number;
  state: PlainState;
  /** The element records are then in the element database, not in `state`. */
  isClientPersistenceEnabled: boolean;
  storedElementIds?: string[];
};

/** The bundle's file name holds a hash of its code, so no build reads a state whose form another one chose. */
export const CACHE_VERSION = `${APP_VERSION}+${import.meta.url.split('/').pop()}`;

/**
 * What the service has told, besides the elements. What the user was in the middle of, the client id, the undo
 * history and the start-up steps belong to one page, and start anew with the next.
 */
const CACHED_PATHS = [
  ['permissions'],
  ['users'],
  ['canvasOrder'],
  ['asyncResources'],
  ['app', 'currentUser'],
  ['app', 'boardSummaries'],
  ['app', 'boardHierarchies'],
  ['app', 'navigationHistory'],
];

const CONVERSION_TIME_LIMIT = SECOND;

export class ConversionTimeViolationError extends Error {
  readonly code = 'CONVERSION_TIME_EXCEEDED';
}

export const hasCachedStateChanged = (before: RootState, after: RootState) =>
  before !== after &&
  (getElements(before) !== getElements(after) || CACHED_PATHS.some((path) => before.getIn(path) !== after.getIn(path)));

export const hasCachedSlices = (state: unknown) => CACHED_PATHS.every((path) => isPlainObject(propIn(path, state)));

export function buildCacheObject(state: RootState): CacheObject {
  const timestamp = getCurrentTime();
  const isClientPersistenceEnabled = isPersistenceLayerEnabled(state);
  const paths = isClientPersistenceEnabled ? CACHED_PATHS : [...CACHED_PATHS, ['elements']];
  const slices = paths.reduce((taken, path) => taken.setIn(path, state.getIn(path)), ImMap<string, unknown>()).toJS();

  const duration = getCurrentTime() - timestamp;
  if (duration > CONVERSION_TIME_LIMIT) throw new ConversionTimeViolationError(`The conversion took ${duration} ms`);

  const storedElementIds = isClientPersistenceEnabled ? getElements(state).keySeq().toArray() : undefined;
  return { version: CACHE_VERSION, timestamp, state: slices, isClientPersistenceEnabled, storedElementIds };
}
