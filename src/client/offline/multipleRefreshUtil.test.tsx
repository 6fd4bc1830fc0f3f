import { afterEach, expect, it, vi } from 'vitest';
import { renderWithStores } from '../testing/renderWithStores.tsx';
import { socketConnect, socketInterruption } from '../utils/socket/socketActions.ts';
import { AppMultipleRefreshHandler } from './AppMultipleRefreshHandler.ts';
import { getAppLocalCacheResetLocalStorage } from './appLocalCacheStorageService.ts';
import { recordPageUnload } from './multipleRefreshUtil.ts';

afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

it.each([
  [9_000, 'false', 'true'],
  [10_000, 'false', null],
  [9_000, 'true', null],
])('two unloads %i ms apart, with the debug switch %s, leave the reset flag %s', (gap, debugSwitch, flag) => {
  vi.useFakeTimers();
  localStorage.setItem('quorvine.debug.disableLocalCacheReset', debugSwitch);
  recordPageUnload();
  vi.advanceTimersByTime(gap);
  recordPageUnload();
  expect(getAppLocalCacheResetLocalStorage()).toBe(flag);
});

it.each([
  ['with a connection', socketConnect(), 'true'],
  ['without one, when the cache is all there is', socketInterruption(), null],
])('two reloads in a row %s', (_name, connection, flag) => {
  renderWithStores(<AppMultipleRefreshHandler />, connection);
  for (const _time of [1, 2]) window.dispatchEvent(new Event('beforeunload'));
  expect(getAppLocalCacheResetLocalStorage()).toBe(flag);
});
