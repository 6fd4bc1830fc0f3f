import { useEffect } from 'react';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { appBecameHidden, appBecameVisible } from './appVisibilityActions.ts';

export function useAppVisibilityEvents() {
  const dispatch = useAppDispatch();

  useEffect(() => {
    const report = () => dispatch(document.hidden ? appBecameHidden() : appBecameVisible());
    window.addEventListener('pageshow', report);
    document.addEventListener('visibilitychange', report);
    return () => {
      window.removeEventListener('pageshow', report);
      document.removeEventListener('visibilitychange', report);
    };
  }, [dispatch]);
}
