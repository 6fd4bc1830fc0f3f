/*
 * Holds the element counts that arrive from outside the store, and drops those of purged elements.
 * The outer reducer decides whether the slice changes at all, the inner one works out the new map.
 */
import { omit } from 'es-toolkit';
import { ELEMENTS_PURGE } from '#common/elements/elementsConstants.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import type { ElementLoadAction } from '../../element/actions/elementLoadActions.ts';
import { SELECTORS_CACHE_UPDATE } from './cacheConstants.ts';

/** Container id to the number of elements of each type in it. */
export type ElementCountsMap = Record<string, Partial<Record<ElementType, number>>>;

/** What the persistence worker last computed. It may lag behind the elements of the store. */
type SelectorsCache = { elementCountsMap: ElementCountsMap };

export type SelectorsCacheUpdateAction = { type: typeof SELECTORS_CACHE_UPDATE; data: Partial<SelectorsCache> };

type SelectorsCacheAction = SelectorsCacheUpdateAction | ElementLoadAction;

function elementCountsMapCacheReducer(counts: ElementCountsMap = {}, action: SelectorsCacheAction): ElementCountsMap {
  switch (action.type) {
    case SELECTORS_CACHE_UPDATE:
      // Merges one level deep: a container in the update loses its old counts for types the update
      // leaves out.
      return action.data.elementCountsMap ? { ...counts, ...action.data.elementCountsMap } : counts;
    case ELEMENTS_PURGE:
      return action.elementIds?.length ? omit(counts, action.elementIds) : counts;
    default:
      return counts;
  }
}

export function selectorsCacheReducer(
  state: SelectorsCache | null = null,
  action: SelectorsCacheAction,
): SelectorsCache | null {
  // Everything below builds a new object, so other actions must leave here to keep the reference.
  if (action.type !== SELECTORS_CACHE_UPDATE && action.type !== ELEMENTS_PURGE) return state;

  // The merged map comes last, since `action.data` may carry a partial map or none and would
  // otherwise overwrite the kept counts.
  return {
    ...state,
    ...(action.type === SELECTORS_CACHE_UPDATE && action.data),
    elementCountsMap: elementCountsMapCacheReducer(state?.elementCountsMap, action),
  };
}
