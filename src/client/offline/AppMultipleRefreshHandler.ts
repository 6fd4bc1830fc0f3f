import { useEffect } from 'react';
import { recordPageUnload } from './multipleRefreshUtil.ts';

export function AppMultipleRefreshHandler() {
  useEffect(() => {
    window.addEventListener('beforeunload', recordPageUnload);
    return () => window.removeEventListener('beforeunload', recordPageUnload);
  }, []);

  return null;
}
