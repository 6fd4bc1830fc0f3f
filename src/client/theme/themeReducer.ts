import { Map, type MapOf } from 'immutable';
import { getPageWindow } from '../platform/environment.ts';
import type { ThemeAction } from './themeActions.ts';
import { THEME_MODE_SET, THEME_SET, THEMES, type Theme, type ThemeMode } from './themeConstants.ts';
import { retrieveTheme, retrieveThemeMode } from './themeService.ts';

type ThemeFields = {
  mode: ThemeMode;
  /** Null while the mode follows a system that names no colour scheme. */
  theme: Theme | null;
  /** False in a state that was built without a screen, and so without the stored mode. */
  initialised: boolean;
};

type ThemeState = MapOf<ThemeFields>;

const createInitialState = (): ThemeState =>
  Map<ThemeFields>(
    getPageWindow()
      ? { mode: retrieveThemeMode(), theme: retrieveTheme(), initialised: true }
      : { mode: THEMES.LIGHT, theme: THEMES.LIGHT, initialised: false },
  );

// The start value is read anew each time: the reset at log-out must not bring back the theme of the page load.
export function themeReducer(state: ThemeState = createInitialState(), action: ThemeAction): ThemeState {
  switch (action.type) {
    case THEME_MODE_SET:
      return state.set('mode', action.mode).set('theme', action.theme).set('initialised', true);
    case THEME_SET:
      return state.set('theme', action.theme).set('initialised', true);
    default:
      return state;
  }
}
