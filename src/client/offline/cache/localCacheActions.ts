export const LOCAL_CACHE_FORCE_CLEAR = 'LOCAL_CACHE_FORCE_CLEAR';
export const APP_DID_REHYDRATE_FROM_LOCAL_CACHE = 'APP_DID_REHYDRATE_FROM_LOCAL_CACHE';

/** Drops the snapshot, and saves no other until the user's record is loaded again. */
export const localCacheForceClear = () => ({ type: LOCAL_CACHE_FORCE_CLEAR }) as const;

export const appDidRehydrateFromLocalCache = () => ({ type: APP_DID_REHYDRATE_FROM_LOCAL_CACHE }) as const;
