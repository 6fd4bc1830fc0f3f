import { useEffect } from 'react';
import { logger } from '../../logger/logger.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { getNativePlugin } from '../nativePlugins.ts';
import { isPlatformNativeApp } from '../platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../platformSelector.ts';
import { selectIsMobileLandscapeModeAllowed } from './screenOrientationSelector.ts';

let lockCount = 0;

const logRefusal = (error: unknown) => logger.warn('The screen refused a change of its orientation lock', error);

/** Only a native app can lock the screen. It stays locked until the last view has let go. */
export function useLockScreenOrientationPortrait(shouldLock: boolean) {
  const store = useAppStore();

  useEffect(() => {
    const plugin = getNativePlugin('ScreenOrientation');
    if (!shouldLock || !plugin || !isPlatformNativeApp(getPlatformDetailsSelector(store.getState()))) return;
    lockCount += 1;
    plugin.lock({ orientation: 'portrait' }).catch(logRefusal);
    return () => {
      lockCount -= 1;
      if (lockCount === 0) plugin.unlock().catch(logRefusal);
    };
  }, [store, shouldLock]);
}

export function useLockScreenOrientationPortraitDuringOnboarding() {
  useLockScreenOrientationPortrait(!useAppSelector(selectIsMobileLandscapeModeAllowed));
}
