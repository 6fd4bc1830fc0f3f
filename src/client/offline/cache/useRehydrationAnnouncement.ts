import { useEffect } from 'react';
import { getIsLocalCacheHydrated } from '../../store/localCacheSelector.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { appDidRehydrateFromLocalCache } from './localCacheActions.ts';

export function useRehydrationAnnouncement() {
  const store = useAppStore();

  useEffect(() => {
    if (getIsLocalCacheHydrated(store.getState())) store.dispatch(appDidRehydrateFromLocalCache());
  }, [store]);
}
