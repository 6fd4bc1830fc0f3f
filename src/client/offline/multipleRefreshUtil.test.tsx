import { afterEach, expect, it, vi } from 'vitest';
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
