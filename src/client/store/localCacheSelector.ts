import type { RootState } from './storeTypes.ts';

const getHydration = (state: RootState) => state.get('localCache').get('hydration');

export const getIsLocalCacheHydrated = (state: RootState) => getHydration(state).get('hydrated');
export const getLocalCacheHydrationTimestamp = (state: RootState) => getHydration(state).get('hydrationTimestamp');
