/*
 * Checks the choice of a size for a screen, the rounding to grid points, and the way a size takes
 * through the store, the mounted manager and local storage. The name must be in storage before the
 * store is created, because the reducer reads it while building its initial state. Storage is
 * cleared after each test, or one test's size would decide where the next one starts.
 */
import { act, render } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, expect, it } from 'vitest';
import { GRID_SIZE_LOCAL_STORAGE_KEY } from '../../platform/platformAppModeUtils.ts';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { GridSizeManager } from './GridSizeManager.tsx';
import { decreaseGridSize, increaseGridSize, switchToMobileMode } from './gridActions.ts';
import { getGridSize, getGridSizeName } from './gridSizeSelector.ts';
import { calculateGridSize, pixelsToGridPoints } from './gridUtils.ts';

afterEach(() => localStorage.clear());

function createStoreRemembering(name: string) {
  localStorage.setItem(GRID_SIZE_LOCAL_STORAGE_KEY, name);
  return createAppStore([createThunkMiddleware()]);
}

// A breakpoint has to be exceeded: 1300 is still small, 1301 is medium. On a touch screen the
// longer side counts and small starts above 1000, so 1000 by 700 stays mobile while 768 by 1024 is
// small.
it.each([
  [600, 900, false, 'mobile'],
  [1300, 2000, false, 'small'],
  [1301, 900, false, 'medium'],
  [1901, 900, false, 'large'],
  [1000, 700, true, 'mobile'],
  [768, 1024, true, 'small'],
])('gives a screen of %i by %i (touch: %s) the %s grid', (width, height, isTouch, name) => {
  expect(calculateGridSize(width, height, isTouch).name).toBe(name);
});

it('rounds halves upwards and never to minus zero', () => {
  // The quotients are 1.5, -1.5 and -0.5. The last one rounds to -0, which toEqual would tell
  // apart from 0.
  expect([12, -12, -4].map((px) => pixelsToGridPoints(px, 8))).toEqual([2, -1, 0]);
});

it('starts from the remembered size, and publishes and remembers each change', () => {
  const store = createStoreRemembering('medium');
  render(
    <Provider store={store}>
      <GridSizeManager />
    </Provider>,
  );
  expect(getGridSize(store.getState())).toBe(9);

  act(() => store.dispatch(decreaseGridSize()));
  // The first step has already reached small, and this one stays there, as mobile lies below it
  // only while debugging.
  act(() => store.dispatch(decreaseGridSize()));
  expect(document.documentElement.className).toBe('app-size-small');
  expect(localStorage.getItem(GRID_SIZE_LOCAL_STORAGE_KEY)).toBe('small');
});

it('leaves the mobile layout with a step up', () => {
  const store = createStoreRemembering('large');
  store.dispatch(switchToMobileMode());
  expect(selectIsMobileAppMode(store.getState())).toBe(true);

  store.dispatch(increaseGridSize());
  // The step starts from the current size, so the remembered "large" plays no part.
  expect(getGridSizeName(store.getState())).toBe('small');
  expect(selectIsMobileAppMode(store.getState())).toBe(false);
});
