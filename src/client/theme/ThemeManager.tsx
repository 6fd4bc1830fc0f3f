import { useEffect, useLayoutEffect } from 'react';
import { isDesktopApp } from '../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../platform/platformSingleton.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { setTheme, setThemeMode } from './themeActions.ts';
import { THEMES } from './themeConstants.ts';
import { getThemeInitialisedSelector, getThemeIsDarkMode, getThemeModeSelector } from './themeSelector.ts';
import {
  getBrowserTheme,
  retrieveThemeMode,
  setThemeLocalStorage,
  watchBrowserTheme,
  watchStoredTheme,
} from './themeService.ts';

/** Keeps the stored mode and the body's class in step with the store, and the store with the system and other tabs. */
export function ThemeManager() {
  const dispatch = useAppDispatch();
  const isInitialised = useAppSelector(getThemeInitialisedSelector);
  const mode = useAppSelector(getThemeModeSelector);
  const isDark = useAppSelector(getThemeIsDarkMode);

  useLayoutEffect(() => {
    if (isInitialised) setThemeLocalStorage(mode);
    else dispatch(setThemeMode(retrieveThemeMode()));
  }, [dispatch, isInitialised, mode]);

  // The desktop shell, from which embedded pages have their colour scheme, cannot read what is stored here.
  useEffect(() => {
    if (isDesktopApp(platformSingleton)) dispatch(setThemeMode(retrieveThemeMode()));
  }, [dispatch]);

  useEffect(() => watchStoredTheme(() => dispatch(setThemeMode(retrieveThemeMode()))), [dispatch]);

  useLayoutEffect(() => {
    document.body.classList.toggle(THEMES.DARK, isDark);
    document.body.classList.toggle(THEMES.LIGHT, !isDark);
  }, [isDark]);

  useEffect(() => {
    if (mode !== THEMES.MATCH_BROWSER) return;
    const followSystem = () => dispatch(setTheme(getBrowserTheme()));
    // A restored state may hold the scheme that the system had hours ago.
    followSystem();
    return watchBrowserTheme(followSystem);
  }, [dispatch, mode]);

  return null;
}
