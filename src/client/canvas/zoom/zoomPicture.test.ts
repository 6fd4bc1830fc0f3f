import { describe, expect, it } from 'vitest';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { type Picture, panPicture, scalePictureAbout } from './zoomPicture.ts';
import { calculateRenderedScrollAreaSize, getZoomCanvasProperties } from './zoomScrollAreaSizeUtils.ts';

const RUNS = 400;
const VIEWPORT = { width: 1200, height: 800 };
const AXES = [
  ['x', 'width'],
  ['y', 'height'],
] as const;

/** The numbers are seeded, so that a failure can be repeated. */
function createRandom(seed: number) {
  let state = seed;
  const between = (min: number, max: number) => {
    state = (state * 48271) % 2147483647;
    return min + (state / 2147483647) * (max - min);
  };
  const point = (min: number, max: number): Point => ({ x: between(min, max), y: between(min, max) });
  return { between, point };
}

describe('a commit', () => {
  it('leaves every canvas point at its place on the screen', () => {
    const random = createRandom(1);
    for (let run = 0; run < RUNS; run++) {
      const picture: Picture = { scale: run % 5 ? random.between(0.1, 3) : 1, corner: random.point(-9000, 3000) };
      const canvasElementsBoundingRect = asRect({
        ...random.point(0, 900),
        width: random.between(0, 9000),
        height: run * 7,
      });
      const content = {
        canvasElementsBoundingRect,
        canvasSize: { width: canvasElementsBoundingRect.right, height: canvasElementsBoundingRect.bottom },
      };
      const { zoom, scrollAreaSize, canvasScroll } = getZoomCanvasProperties(picture, VIEWPORT, content);
      const point = random.point(0, 9000);

      const saved = { ...content, zoom, zoomMode: null, savedScrollAreaSize: scrollAreaSize };
      expect(calculateRenderedScrollAreaSize(saved), 'the next render keeps the area').toEqual(scrollAreaSize);

      for (const [axis, side] of AXES) {
        // A browser scrolls in whole pixels, and only as far as the area reaches.
        const scroll = Math.max(0, Math.min(Math.round(canvasScroll[axis]), scrollAreaSize[side] - VIEWPORT[side]));
        const before = point[axis] * picture.scale + picture.corner[axis];
        expect(point[axis] * zoom.scale + zoom.translation[axis] - scroll).toBeCloseTo(before, 6);
        expect(zoom.translation[axis], 'nothing lies before the start of the scroll').toBeGreaterThanOrEqual(0);
        const farEdge =
          (canvasElementsBoundingRect[axis] + canvasElementsBoundingRect[side]) * zoom.scale + zoom.translation[axis];
        if (canvasElementsBoundingRect.height) expect(scrollAreaSize[side]).toBeGreaterThanOrEqual(farEdge - 1e-6);
      }
    }
  });
});

describe('scaling about a point', () => {
  it('keeps the point still on the way out from full size and on the way back', () => {
    const random = createRandom(2);
    for (let run = 0; run < RUNS; run++) {
      const start: Picture = { scale: 1, corner: random.point(-500, 0) };
      const pointer = random.point(0, VIEWPORT.height);
      let picture = start;
      for (const scale of [random.between(0.1, 1), random.between(0.1, 1), 1, random.between(1, 3), 1]) {
        picture = scalePictureAbout(picture, scale, pointer, VIEWPORT);
        expect((pointer.x - picture.corner.x) / scale).toBeCloseTo(pointer.x - start.corner.x, 6);
        expect((pointer.y - picture.corner.y) / scale).toBeCloseTo(pointer.y - start.corner.y, 6);
      }
    }
  });

  it.each([0.3, 1.3])('closes the space before the document by degrees, from %d to full size', (from) => {
    let picture: Picture = { scale: from, corner: { x: 700, y: 600 } };
    for (let step = 99; step >= 0; step--) {
      const next = scalePictureAbout(picture, 1 + ((from - 1) * step) / 100, { x: 710, y: 610 }, VIEWPORT);
      expect(Math.abs(next.corner.x - picture.corner.x)).toBeLessThan(10);
      picture = next;
    }
    expect(picture).toEqual({ scale: 1, corner: { x: 0, y: 0 } });
  });
});

it.each([
  ['follows the fingers', 2, -300, -100, -400],
  ['stops at the start', 2, -50, 100, 0],
  ['stops at the end', 2, -2700, -500, -2800],
  ['may leave space before a zoomed-out document', 0.5, 0, 200, 200],
  ['but not more than a zoom leaves', 0.5, 500, 200, 600],
  ['takes nothing of the space that is there', 2, 80, 10, 80],
])('a pan %s', (_name, scale, x, shift, expected) => {
  const picture = panPicture(
    { scale, corner: { x, y: 0 } },
    { x: shift, y: 0 },
    { width: 2000, height: 800 },
    VIEWPORT,
  );
  expect(picture).toEqual({ scale, corner: { x: expected, y: 0 } });
});
