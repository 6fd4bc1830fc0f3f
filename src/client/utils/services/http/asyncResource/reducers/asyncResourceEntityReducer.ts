/*
 * Turns the actions of asynchronous resources into new fetch states for the entities of one kind.
 * The default reducer settles which ids an action concerns, `getTransition` works out the changes
 * from the old entity, and `updateEntities` merges them into a copy of the map. Reducers for
 * single kinds use the same helper for changes of their own. Times come from the action, except at
 * a creation, which reads the clock.
 */
import type { Action } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { AsyncResourceAction } from '../asyncResourceActions.ts';
import {
  AsyncResourceStatus,
  FALLBACK_ENTITY_ID,
  RESOURCES_CACHED,
  RESOURCES_FETCH_ERROR,
  RESOURCES_FETCHED,
  RESOURCES_FETCHED_FROM_CACHE,
  RESOURCES_FETCHING,
  RESOURCES_MARKED_AS_STALE,
  RESOURCES_UPDATE_FETCHED_TIME,
} from '../asyncResourceConstants.ts';
import type { AsyncResourceEntities, AsyncResourceEntity } from '../asyncResourceTypes.ts';

type EntityChanges = Partial<AsyncResourceEntity>;

/**
 * The undefined fields are spelled out because these values are spread over an entity: left out,
 * an old error would survive.
 */
export const NO_ERROR = { hasError: false, error: undefined, errorTime: undefined, errorCount: 0 };

export const initialEntityState = {
  status: AsyncResourceStatus.NOT_FETCHED,
  fetching: false,
  fetched: false,
  ...NO_ERROR,
};

const FETCHED = { status: AsyncResourceStatus.FETCHED, fetching: false, fetched: true };

/**
 * An action type missing from this list never reaches `getTransition`, so a new one belongs in
 * both.
 */
export const isAsyncResourceAction = (action: Action): action is AsyncResourceAction =>
  isAction<AsyncResourceAction>(
    action,
    RESOURCES_FETCHING,
    RESOURCES_FETCHED,
    RESOURCES_CACHED,
    RESOURCES_FETCHED_FROM_CACHE,
    RESOURCES_UPDATE_FETCHED_TIME,
    RESOURCES_FETCH_ERROR,
    RESOURCES_MARKED_AS_STALE,
  );

/** An entity that is not there yet starts from the initial state. */
export function updateEntities(
  entities: AsyncResourceEntities,
  ids: readonly string[] = [FALLBACK_ENTITY_ID],
  getChanges: (entity: AsyncResourceEntity, index: number) => EntityChanges,
): AsyncResourceEntities {
  // An empty list changes nothing and keeps the reference; an undefined one means the fallback
  // entity.
  if (ids.length === 0) return entities;

  const next = { ...entities };
  for (const [index, id] of ids.entries()) {
    // Read from `next`, not from `entities`, so a repeated id builds on its earlier change: two
    // errors for one entity raise `errorCount` by 2.
    const entity = next[id] ?? { ...initialEntityState, id };
    next[id] = { ...entity, ...getChanges(entity, index) };
  }
  return next;
}

/** Once the status is gone, only `fetched` can tell that a cached entity's data are not in the store. */
const isInStore = ({ fetched, status }: AsyncResourceEntity) => fetched && status !== AsyncResourceStatus.CACHED;

function getTransition(entity: AsyncResourceEntity, action: AsyncResourceAction, index: number): EntityChanges {
  switch (action.type) {
    case RESOURCES_FETCHING:
      // A refresh keeps `fetched` true while the store still holds the old data; a cached entity
      // loses it.
      return { status: AsyncResourceStatus.FETCHING, fetching: true, fetched: isInStore(entity) };
    case RESOURCES_FETCHED:
      return { ...FETCHED, ...NO_ERROR, fetchedTime: action.fetchedTime, expiry: action.expiry };
    case RESOURCES_CACHED:
      // `fetched` is not touched, so a cached entity can still count as fetched.
      return {
        status: AsyncResourceStatus.CACHED,
        fetching: false,
        fetchedTime: action.fetchedTime ?? entity.fetchedTime,
        expiry: action.expiry ?? entity.expiry,
        // What the next refresh would build on is leaving the store, so it must ask for everything.
        meta: undefined,
      };
    case RESOURCES_FETCHED_FROM_CACHE:
      // The entity keeps its `fetchedTime` and `expiry`, so data read from the cache can be due at
      // once.
      return FETCHED;
    case RESOURCES_UPDATE_FETCHED_TIME:
      return { fetchedTime: action.fetchedTime };
    case RESOURCES_MARKED_AS_STALE:
      return { status: AsyncResourceStatus.STALE, fetched: isInStore(entity) };
    case RESOURCES_FETCH_ERROR:
      // `fetched` stays as it was, so a failed refresh does not disown the data already held.
      return {
        status: AsyncResourceStatus.ERRORED,
        fetching: false,
        hasError: true,
        error: action.errors[index],
        errorTime: action.errorTime,
        errorCount: entity.errorCount + 1,
      };
  }
}

export function defaultAsyncResourceTypeReducer(entities: AsyncResourceEntities, action: AsyncResourceAction) {
  // Taking the ids from the errors in their own order is what makes `action.errors[index]` the
  // right error in `getTransition`.
  const ids =
    action.type === RESOURCES_FETCH_ERROR ? action.errors.map((error) => error.id || FALLBACK_ENTITY_ID) : action.ids;
  return updateEntities(entities, ids, (entity, index) => getTransition(entity, action, index));
}

/** What this client has seen being created needs no fetch. */
export function handleResourceEntityCreation(entities: AsyncResourceEntities, ids: string[]) {
  const now = getCurrentTime();
  return updateEntities(entities, ids, () => ({ ...FETCHED, fetchedTime: now, creationTime: now }));
}
