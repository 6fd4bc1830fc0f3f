import { expect, it } from 'vitest';
import { judgeMovement } from './touchDragging.ts';

const AFTER_A_REST = { delayTouchStart: 300 };
const UPWARDS = { dragAngleRanges: [{ start: 70, end: 110 }] };

it.each([
  ['a trembling finger', AFTER_A_REST, { x: 4, y: 5 }, 100, 'rest'],
  ['a swipe', AFTER_A_REST, { x: 0, y: 30 }, 100, 'scroll'],
  ['a move after the rest', AFTER_A_REST, { x: 0, y: 30 }, 300, 'drag'],
  ['a pull up out of a row of tools', UPWARDS, { x: 5, y: -30 }, 0, 'drag'],
  ['a swipe along that row', UPWARDS, { x: -30, y: -5 }, 0, 'scroll'],
])('understands %s', (_case, options, movement, elapsedMs, intent) => {
  expect(judgeMovement(options, movement, elapsedMs)).toBe(intent);
});
