/*
 * Reads the slices of the cache out of the root state for other code.
 */
import type { RootState } from '../../store/storeTypes.ts';

export const getDeepChildrenModCache = (state: RootState) => state.get('cache').get('deepChildrenMod');

export const getElementSummariesSelector = (state: RootState) => state.get('cache').get('elementSummaries');

const getSelectorsCache = (state: RootState) => state.get('cache').get('selectors');

/**
 * The slice is null until a counts update or a purge arrives.
 */
export const getSelectorsCacheElementCountsMap = (state: RootState) => getSelectorsCache(state)?.elementCountsMap;
