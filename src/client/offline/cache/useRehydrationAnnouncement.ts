import { useEffect } from 'react';
import { useAppStore } from '../../store/storeHooks.ts';
import { appDidRehydrateFromLocalCache } from './localCacheActions.ts';
import { getIsLocalCacheHydrated } from './localCacheSelector.ts';

export function useRehydrationAnnouncement() {
  const store = useAppStore();

  useEffect(() => {
    if (getIsLocalCacheHydrated(store.getState())) store.dispatch(appDidRehydrateFromLocalCache());
  }, [store]);
}
