import { expect, it } from 'vitest';
import { formatDuration } from './formatDuration.ts';

it.each([
  [5.9, 599, '0:05'],
  [5, 600, '00:05'],
  [3599, 3599, '59:59'],
  [5, 3600, '0:00:05'],
  [3720, 3720, '1:02:00'],
])('shows second %d of %d as %s', (time, total, text) => {
  expect(formatDuration(time, total)).toBe(text);
});
