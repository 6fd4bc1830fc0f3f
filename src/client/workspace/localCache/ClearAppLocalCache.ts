import { useEffect } from 'react';
import { localCacheForceClear } from '../../offline/cache/localCacheActions.ts';
import { refreshPageAndClearLocalCache } from '../../offline/cache/refreshPageAndClearLocalCache.ts';
import { navigateToRootWorkspace } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';

export function ClearAppLocalCache() {
  const dispatch = useAppDispatch();

  useEffect(() => {
    dispatch(localCacheForceClear());
    dispatch(navigateToRootWorkspace());
    refreshPageAndClearLocalCache();
  }, [dispatch]);

  return null;
}
