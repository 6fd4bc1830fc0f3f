/*
 * Checks how logged crashes turn into a zoom limit, and that a board's log recovers from unusable
 * content and stays bounded.
 */
import { expect, it, vi } from 'vitest';
import { appendCrashLog, getBoardCrashLogs, getZoomLimit } from './crashLogs.ts';

vi.mock('../../analytics/errorReporting.ts');

// A crash at 1000 elements counts from 900 up, so 899 gives 0. For the first row 0.3 × 1.25 =
// 0.375, rounded up to the next twentieth, is 0.4.
it.each([
  [[0.3], 900, 0.4],
  [[0.3], 899, 0],
  [[0.2, 0.5], 1000, 0.65],
  [[0.9], 1000, 1],
  [[undefined], 1000, 0],
])('crashes with 1000 elements at scales %j limit a board of %i to %d', (scales, elementCount, expected) => {
  const logs = scales.map((zoomLevel) => ({ zoomLevel, elementCount: 1000 }));
  expect(getZoomLimit(logs, elementCount)).toBe(expected);
});

it.each(['{broken', '7'])('starts anew from a stored log %j, and keeps the newest fifty crashes', (stored) => {
  localStorage.setItem('quorvine.crashLogs.board', stored);
  for (let elementCount = 1; elementCount <= 51; elementCount++) appendCrashLog('board', { elementCount });
  const logs = getBoardCrashLogs('board');
  expect([logs.length, logs.at(-1)]).toEqual([50, { elementCount: 51 }]);
});
