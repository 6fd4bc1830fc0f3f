import type { AppMiddleware } from '#client/store/storeTypes.ts';
import type { setThemeMode } from '#client/theme/themeActions.ts';
import { THEME_MODE_SET, THEMES } from '#client/theme/themeConstants.ts';
import { isAction } from '#common/actionUtils.ts';
import type { Host, ThemeSource } from '../host/hostTypes.ts';

const SOURCES: Record<string, ThemeSource> = { [THEMES.LIGHT]: 'light', [THEMES.DARK]: 'dark' };

export const electronThemeMiddleware =
  (host: Pick<Host, 'setThemeSource'>): AppMiddleware =>
  () =>
  (next) =>
  (action) => {
    const result = next(action);
    if (isAction<ReturnType<typeof setThemeMode>>(action, THEME_MODE_SET)) {
      host.setThemeSource(SOURCES[action.mode] ?? 'system');
    }
    return result;
  };
