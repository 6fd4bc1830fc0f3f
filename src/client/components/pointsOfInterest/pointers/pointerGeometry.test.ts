import { expect, it } from 'vitest';
import { placePointers } from './pointerGeometry.ts';

const rect = (x: number, y: number, width = 40, height = 40) => ({
  ...{ x, y, width, height },
  ...{ left: x, top: y, right: x + width, bottom: y + height },
});

const place = (...corners: [number, number][]) =>
  placePointers(
    corners.map(([x, y], index) => ({ id: `${index}`, count: 1, rect: rect(x, y) })),
    rect(0, 0, 1000, 800),
    30,
  );

it('points only at what cannot be seen at all', () => {
  expect(place([400, 400], [980, 400], [100, -40])).toMatchObject([
    { position: { x: 120, y: 30 }, angle: -Math.PI / 2 },
  ]);
});

it('joins the targets of one direction, and leads to the nearest of them', () => {
  expect(place([5000, 3000], [1200, 900], [-300, 400])).toMatchObject([
    { count: 2, position: { x: 970, y: 770 }, nearestRect: { left: 1200 } },
    { count: 1, position: { x: 30, y: 420 } },
  ]);
});
