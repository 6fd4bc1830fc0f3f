import { expect, it } from 'vitest';
import { dragCrop, turnCrop } from './cropGeometry.ts';

const PICTURE = { width: 200, height: 100 };
const CROP = { x: 10, y: 20, width: 50, height: 30, rotate: 0 };

it('keeps the same part of the picture in the rectangle through a whole turn', () => {
  const once = turnCrop(CROP, PICTURE);
  expect(once).toEqual({ x: 20, y: 140, width: 30, height: 50, rotate: -90 });
  expect(turnCrop(turnCrop(turnCrop(once, PICTURE), PICTURE), PICTURE)).toEqual(CROP);
});

it.each([
  ['', 999, { x: 150, y: 70, width: 50, height: 30 }],
  ['nw', -999, { x: 0, y: 0, width: 60, height: 50 }],
  ['e', -999, { x: 10, y: 20, width: 4, height: 30 }],
] as const)('stops the grip "%s" when it is dragged by %i', (grip, distance, expected) => {
  expect(dragCrop(CROP, grip, { x: distance, y: distance }, PICTURE)).toMatchObject(expected);
});
