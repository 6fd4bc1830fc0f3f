/*
 * Checks the rail arithmetic for a range of 0 to 400 whose checkpoint, 100, lies at the middle of
 * the rail.
 */
import { expect, it } from 'vitest';
import { getSliderRailPositionFromValue, getValueAfterRailClick, shouldSnapToCheckpoint } from './sliderUtils.ts';

const range = { min: 0, max: 400, checkpoint: 100 };

it('stops a click at the checkpoint first, and gives each half of the rail its own scale', () => {
  // From 50, a click at 0.75 stops on 100; from 100 it goes on to 250, halfway between 100 and
  // 400.
  expect([50, 100].map((value) => getValueAfterRailClick(0.75, value, range))).toEqual([100, 250]);
  expect([50, 250, 999].map((value) => getSliderRailPositionFromValue(value, range))).toEqual([0.25, 0.75, 1]);
});

it.each([
  [0.2, 0.3, 0.4, true],
  [0.5, 0.5, 0.55, false],
  [0.5, 0.7, 0.6, true],
  [0.2, 0.6, 0.7, false],
])('a drag from %d over %d to %d snaps: %s', (start, previous, position, snaps) => {
  expect(shouldSnapToCheckpoint(start, previous, position, range)).toBe(snaps);
});
