import { useEffect } from 'react';
import { clearCachedReduxState } from '../../offline/cache/cachedStateStorage.ts';
import { localCacheForceClear } from '../../offline/cache/localCacheActions.ts';
import { navigateToRootWorkspace } from '../../routing/navigationActions.ts';
import { refreshPageAndClearLocalCache } from '../../routing/refreshPageAndClearLocalCache.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';

export function ClearAppLocalCache() {
  const dispatch = useAppDispatch();

  useEffect(() => {
    dispatch(localCacheForceClear());
    dispatch(navigateToRootWorkspace());
    // A start that finds the service silent would otherwise still make use of the snapshot.
    void clearCachedReduxState().then(refreshPageAndClearLocalCache);
  }, [dispatch]);

  return null;
}
