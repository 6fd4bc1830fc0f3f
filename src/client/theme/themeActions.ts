import { withAnalytics } from '../analytics/analyticsGateway.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { THEME_MODE_SET, THEME_SET, THEMES, type Theme, type ThemeMode } from './themeConstants.ts';
import { getThemeIsDarkMode } from './themeSelector.ts';
import { resolveTheme } from './themeService.ts';

export const setThemeMode = (mode: ThemeMode) => ({ type: THEME_MODE_SET, mode, theme: resolveTheme(mode) }) as const;

export const setTheme = (theme: Theme | null) => ({ type: THEME_SET, theme }) as const;

export type ThemeAction = ReturnType<typeof setThemeMode | typeof setTheme>;

/** The user's own choice, as against the stored mode that is set at the start. */
export const chooseThemeMode =
  (mode: ThemeMode): AppThunk =>
  (dispatch) => {
    const choice = dispatch(setThemeMode(mode));
    withAnalytics(({ events }) => events.themeSwitched(choice));
  };

/** The switch goes by the theme that is shown, so it also leaves the mode that matches the system. */
export const toggleTheme = (): AppThunk => (dispatch, getState) => {
  dispatch(chooseThemeMode(getThemeIsDarkMode(getState()) ? THEMES.LIGHT : THEMES.DARK));
};
