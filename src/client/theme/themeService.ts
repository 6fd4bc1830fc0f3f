import {
  localStorageService,
  trySetLocalStorageItem,
  watchLocalStorageItem,
} from '../utils/services/localStorage/localStorage.ts';
import { THEME_LOCAL_STORAGE_KEY, THEMES, type Theme, type ThemeMode } from './themeConstants.ts';

// Asks the browser and its local storage, not the service: which theme the system prefers, and which was chosen here.

const queryColorScheme = (scheme: 'dark' | 'light' | 'no-preference'): MediaQueryList | undefined =>
  globalThis.matchMedia?.(`(prefers-color-scheme: ${scheme})`);

export const isBrowserThemeDarkMode = () => !!queryColorScheme('dark')?.matches;
const isBrowserThemeLightMode = () => !!queryColorScheme('light')?.matches;
const isBrowserThemeNotSpecified = () => !!queryColorScheme('no-preference')?.matches;

export const isBrowserThemeSupported = () =>
  isBrowserThemeDarkMode() || isBrowserThemeLightMode() || isBrowserThemeNotSpecified();

export function getBrowserTheme(): Theme | null {
  if (isBrowserThemeDarkMode()) return THEMES.DARK;
  return isBrowserThemeLightMode() ? THEMES.LIGHT : null;
}

export function watchBrowserTheme(onChange: () => void): () => void {
  const query = queryColorScheme('dark');
  query?.addEventListener('change', onChange);
  return () => query?.removeEventListener('change', onChange);
}

export const resolveTheme = (mode: ThemeMode) => (mode === THEMES.MATCH_BROWSER ? getBrowserTheme() : mode);

export const setThemeLocalStorage = (mode: ThemeMode) => trySetLocalStorageItem(THEME_LOCAL_STORAGE_KEY, mode);

export const watchStoredTheme = (onChange: () => void) => watchLocalStorageItem(THEME_LOCAL_STORAGE_KEY, onChange);

export function retrieveThemeMode(): ThemeMode {
  const stored = localStorageService.getItem(THEME_LOCAL_STORAGE_KEY);
  return Object.values(THEMES).find((mode) => mode === stored) ?? THEMES.LIGHT;
}

export const retrieveTheme = () => resolveTheme(retrieveThemeMode());
