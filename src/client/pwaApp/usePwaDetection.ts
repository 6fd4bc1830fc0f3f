import { useEffect } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { pwaAppInstalled } from '../platform/platformActions.ts';
import { isPwa } from '../platform/platformAppTypeUtils.ts';
import { platformSingleton } from '../platform/platformSingleton.ts';
import { useAppDispatch } from '../store/storeHooks.ts';

/** The browser needs a moment to move the page into a window of its own. */
const SETTLE_TIME = 2 * SECOND;

export function usePwaDetection() {
  const dispatch = useAppDispatch();

  useEffect(() => {
    const check = () => setTimeout(() => isPwa() && dispatch(pwaAppInstalled(platformSingleton.type)), SETTLE_TIME);
    window.addEventListener('appinstalled', check);
    return () => window.removeEventListener('appinstalled', check);
  }, [dispatch]);
}
