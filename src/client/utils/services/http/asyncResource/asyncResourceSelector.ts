/*
 * Reads fetch states from the store by kind and id, and leaves the meaning of an entity's flags to
 * the shared predicates. An entity that was never touched comes out as undefined, which those
 * predicates take for neither fetching nor fetched.
 */
import type { RootState } from '#client/store/storeTypes.ts';
import { type AsyncResourceType, FALLBACK_ENTITY_ID } from './asyncResourceConstants.ts';
import type { AsyncResourceEntities, AsyncResourceEntity } from './asyncResourceTypes.ts';
import { isAsyncEntityFetched, isAsyncEntityFetching } from './asyncResourceUtils.ts';

/**
 * One shared object, so that selecting an absent kind twice gives the same reference and no
 * needless change.
 */
const NO_ENTITIES: AsyncResourceEntities = {};

const getAsyncResourcesState = (state: RootState) => state.get('asyncResources');

export const getAsyncResourcesTypeState = (kind: AsyncResourceType) => (state: RootState) =>
  getAsyncResourcesState(state)[kind] ?? NO_ENTITIES;

/**
 * `||` sends an empty id to the fallback entity as well as null and undefined.
 */
export const getAsyncResourceEntityState = (
  state: RootState,
  kind: AsyncResourceType,
  id?: string | null,
): AsyncResourceEntity | undefined => getAsyncResourcesState(state)[kind]?.[id || FALLBACK_ENTITY_ID];

export const getIsAsyncResourceEntityFetching = (state: RootState, kind: AsyncResourceType, id?: string | null) =>
  isAsyncEntityFetching(getAsyncResourceEntityState(state, kind, id));

export const getIsAsyncResourceEntityFetched = (state: RootState, kind: AsyncResourceType, id?: string | null) =>
  isAsyncEntityFetched(getAsyncResourceEntityState(state, kind, id));
