/*
 * Builds the plain action objects that move remote entities between fetch states. Each one names a
 * resource kind and, optionally, the ids concerned; without ids the default reducer turns to the
 * single fallback entity. `as const` keeps each `type` literal, so the union derived from the
 * creators can be narrowed by a switch on `type`.
 */
import {
  type AsyncResourceType,
  RESOURCES_CACHED,
  RESOURCES_FETCH_ERROR,
  RESOURCES_FETCHED,
  RESOURCES_FETCHED_FROM_CACHE,
  RESOURCES_FETCHING,
  RESOURCES_MARKED_AS_STALE,
  RESOURCES_UPDATE_FETCHED_TIME,
} from './asyncResourceConstants.ts';
import type { AsyncResourceError } from './asyncResourceTypes.ts';

type Ids = readonly string[];
type Outcome = { fetchedTime?: number; expiry?: number; data?: unknown };

export const fetchingAsyncResource = (resource: AsyncResourceType, ids?: Ids) =>
  ({ type: RESOURCES_FETCHING, resource, ids }) as const;

/**
 * The outcome is spread into the action. Without a `fetchedTime` the entity ends up fetched but
 * with no time, and so is still due.
 */
export const fetchedAsyncResource = (resource: AsyncResourceType, ids?: Ids, outcome?: Outcome) =>
  ({ type: RESOURCES_FETCHED, resource, ids, ...outcome }) as const;

/**
 * Unlike for a fetched entity, a time or expiry left out here keeps the one that the entity has.
 */
export const cachedAsyncResource = (resource: AsyncResourceType, ids?: Ids, outcome?: Outcome) =>
  ({ type: RESOURCES_CACHED, resource, ids, ...outcome }) as const;

export const fetchedAsyncResourceFromCache = (resource: AsyncResourceType, ids?: Ids) =>
  ({ type: RESOURCES_FETCHED_FROM_CACHE, resource, ids }) as const;

/** A time of 0 makes the entities due. */
export const updateFetchedTimeAsyncResource = (
  resource: AsyncResourceType,
  ids: Ids | undefined,
  { fetchedTime }: { fetchedTime: number },
) => ({ type: RESOURCES_UPDATE_FETCHED_TIME, resource, ids, fetchedTime }) as const;

/**
 * The default reducer finds the entities by the ids inside `errors`, not by `ids`, so an entity
 * without an error of its own is not marked as failed.
 */
export const asyncResourceFetchError = (
  resource: AsyncResourceType,
  errors: readonly AsyncResourceError[],
  errorTime: number,
  ids?: Ids,
) => ({ type: RESOURCES_FETCH_ERROR, resource, errors, errorTime, ids }) as const;

/** Changes the status only: it does not make the entities due. */
export const markAsyncResourceAsStale = (resource: AsyncResourceType, ids?: Ids) =>
  ({ type: RESOURCES_MARKED_AS_STALE, resource, ids }) as const;

export type ResourcesFetchedAction = ReturnType<typeof fetchedAsyncResource>;

export type AsyncResourceAction = ReturnType<
  | typeof fetchingAsyncResource
  | typeof fetchedAsyncResource
  | typeof cachedAsyncResource
  | typeof fetchedAsyncResourceFromCache
  | typeof updateFetchedTimeAsyncResource
  | typeof asyncResourceFetchError
  | typeof markAsyncResourceAsStale
>;
