import { act, render } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, expect, it, vi } from 'vitest';
import { createAppStore } from '../store/createAppStore.ts';
import type { RootState } from '../store/storeTypes.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { stateAfter } from '../testing/stateAfter.ts';
import { ThemeManager } from './ThemeManager.tsx';
import { toggleTheme } from './themeActions.ts';
import { THEME_LOCAL_STORAGE_KEY, THEMES } from './themeConstants.ts';

function startOnDarkSystem(storedMode: string | null, initialState?: RootState) {
  let scheme = 'dark';
  const system = new EventTarget();
  vi.stubGlobal('matchMedia', (query: string) => Object.assign(system, { matches: query.includes(`: ${scheme})`) }));
  if (storedMode) localStorage.setItem(THEME_LOCAL_STORAGE_KEY, storedMode);

  const store = createAppStore([createThunkMiddleware({})], initialState);
  render(
    <Provider store={store}>
      <ThemeManager />
    </Provider>,
  );

  function switchSystem(nextScheme: string) {
    scheme = nextScheme;
    act(() => void system.dispatchEvent(new Event('change')));
  }
  return { store, switchSystem };
}

afterEach(() => {
  localStorage.clear();
  vi.unstubAllGlobals();
});

it.each([
  [null, THEMES.LIGHT],
  [THEMES.DARK, THEMES.DARK],
  [THEMES.MATCH_BROWSER, THEMES.DARK],
  ['no such theme', THEMES.LIGHT],
])('starts from the stored mode %s with %s', (storedMode, theme) => {
  startOnDarkSystem(storedMode);
  expect(document.body.className).toBe(theme);
});

it('prefers the stored mode to a state that was built without a screen', () => {
  startOnDarkSystem(THEMES.DARK, stateAfter().setIn(['app', 'theme', 'initialised'], false));
  expect(document.body.className).toBe(THEMES.DARK);
});

it('takes over the mode that another tab has chosen', () => {
  startOnDarkSystem(THEMES.LIGHT);
  localStorage.setItem(THEME_LOCAL_STORAGE_KEY, THEMES.DARK);
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key: THEME_LOCAL_STORAGE_KEY })));
  expect(document.body.className).toBe(THEMES.DARK);
});

it('follows the system until the user toggles, and remembers that choice', () => {
  const { store, switchSystem } = startOnDarkSystem(THEMES.MATCH_BROWSER);
  switchSystem('light');
  expect(document.body.className).toBe(THEMES.LIGHT);

  act(() => store.dispatch(toggleTheme()));
  switchSystem('light');
  expect(document.body.className).toBe(THEMES.DARK);
  expect(localStorage.getItem(THEME_LOCAL_STORAGE_KEY)).toBe(THEMES.DARK);
});
