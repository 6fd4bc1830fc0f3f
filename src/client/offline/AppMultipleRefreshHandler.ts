import { useEffect } from 'react';
import { useAppStore } from '../store/storeHooks.ts';
import { selectIsSocketConnected } from '../utils/socket/socketConnectionSelector.ts';
import { recordPageUnload } from './multipleRefreshUtil.ts';

export function AppMultipleRefreshHandler() {
  const { getState } = useAppStore();

  useEffect(() => {
    // Whoever reloads without a connection is not happy with the line, and has nothing but the cache.
    const record = () => selectIsSocketConnected(getState()) && recordPageUnload();
    window.addEventListener('beforeunload', record);
    return () => window.removeEventListener('beforeunload', record);
  }, [getState]);

  return null;
}
