import { useEffect } from 'react';
import { logger } from '../logger/logger.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { getThemeIsDarkMode } from '../theme/themeSelector.ts';

/** The on-screen keyboard and the status bar belong to the device, and know nothing of the page's theme. */
export function useNativeThemeManager() {
  const style = useAppSelector(getThemeIsDarkMode) ? 'DARK' : 'LIGHT';

  useEffect(() => {
    for (const name of ['Keyboard', 'StatusBar'] as const) {
      getNativePlugin(name)
        ?.setStyle({ style })
        .catch((error) => logger.warn(`The native ${name} did not take the theme`, error));
    }
  }, [style]);
}
