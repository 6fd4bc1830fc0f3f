/*
 * Pins down the number, point, vector, curve, rectangle and matrix helpers with small worked
 * cases. Expected rectangles are built with `rect`, and results that carry floating point error
 * are compared through `near`. The groups share only constants, so the cases do not depend on
 * their order.
 */
import { List, Map } from 'immutable';
import { describe, expect, it } from 'vitest';
import { clamp } from './clamp.ts';
import {
  calculateQuadraticControlPoint,
  getBezierFromPoints,
  getBezierIntersection,
  getBezierSection,
} from './geometry/bezierUtil.ts';
import { setLineLength } from './geometry/line.ts';
import { difference, getArePointsClose, getPoint, round, roundToStep, scale } from './geometry/point.ts';
import { translateRects } from './geometry/rect/multiRectsUtils.ts';
import {
  containsPoint,
  getBoundingRect,
  isOverlapping,
  overlappingRect,
  pointIsOnPerimeter,
} from './geometry/rect/rectComparisonUtils.ts';
import { getRectOverlapGraph } from './geometry/rect/rectGraphUtils.ts';
import { distanceFromAnySide } from './geometry/rect/rectMeasurementUtils.ts';
import { asRect } from './geometry/rect/rectPropertyUtils.ts';
import { addMargins, addPadding, clampWithinRect } from './geometry/rect/rectTransformationUtils.ts';
import { Vector } from './geometry/Vector.ts';
import {
  getScale,
  getTranslation,
  IDENTITY_MATRIX,
  limitTranslation,
  roundTranslation,
  setScale,
  setTranslation,
  transformAllPoints,
} from './matrix/matrixUtils.ts';
import { convertToRect, convertToRectPoints } from './matrix/rectMatrixUtils.ts';

/**
 * Fills in all eight fields, since `toEqual` compares the edges as well as position and size.
 */
const rect = (x: number, y: number, width: number, height: number) => asRect({ x, y, width, height });
/**
 * One digit of precision lets each coordinate be off by less than 0.05.
 */
const near = (x: number, y: number) => ({ x: expect.closeTo(x, 1), y: expect.closeTo(y, 1) });
const SQUARE = rect(0, 0, 10, 10);

describe('numbers, points and vectors', () => {
  it('takes its arguments at once or in steps, and counts a missing shape as an argument', () => {
    // In the last call the lower limit 5 exceeds the upper limit 3, and the lower one wins.
    expect([clamp(0, 10, 12), clamp(0)(10)(-1), clamp(5, 3)(4)]).toEqual([10, 0, 5]);
    expect(difference(getPoint(1, 1))(Map({ left: 4, top: 5 }))).toEqual({ x: 3, y: 4 });
    // The undefined must count as the second argument; otherwise a waiting function would come
    // back in place of false.
    expect(isOverlapping(SQUARE, undefined)).toBe(false);
  });

  it('rounds halves up in every field, and never to -0', () => {
    // The halves are 1.5, -1.5 and -0.2. `toEqual` tells 0 from -0, so the last one would fail
    // without the correction.
    expect(round(scale(0.5, { x: 3, y: -3, width: -0.4 }))).toEqual({ x: 2, y: -1, width: 0 });
    expect(roundToStep(2, { left: 3, top: 5 })).toEqual({ x: 4, y: 6 });
  });

  it('does not call points close at exactly the threshold', () => {
    // The points are exactly 5 apart: 25 < 25 fails, and 25 < 26.01 holds.
    expect([5, 5.1].map((limit) => getArePointsClose(getPoint(0, 0), getPoint(3, 4), limit))).toEqual([false, true]);
  });

  // (6, 8) has length 10 and is halved, and (0, 3) is short enough already. The zero vector has no
  // direction and must not end up as NaN.
  it.each([
    [6, 8, 5, { x: 3, y: 4 }],
    [0, 3, 5, { x: 0, y: 3 }],
    [0, 0, 0, { x: 0, y: 0 }],
  ])('limits the vector (%d, %d) to the length %d', (x, y, max, expected) => {
    expect(new Vector(x, y).clampLength(max).toObject()).toEqual(expected);
  });

  it('turns a segment round for a negative length', () => {
    // The way (3, 4) has length 5, so -10 turns it into (-6, -8), which is then added to the start
    // (1, 1).
    expect(setLineLength({ start: getPoint(1, 1), end: getPoint(4, 5), length: -10 }).end).toEqual({ x: -5, y: -7 });
  });
});

describe('curves', () => {
  const [start, through, end] = [getPoint(0, 0), getPoint(5, 5), getPoint(10, 0)];
  // With its control point at (5, 10), the arch has x = 10t and y = 20t(1 - t). The crossings
  // expected below follow from this.
  const arch = getBezierFromPoints(start, through, end);

  it('passes through the given point', () => {
    expect(calculateQuadraticControlPoint(start, end, through)).toEqual({ x: 5, y: 10 });
    expect(getBezierFromPoints(start, through, end, 0.3).getPointAt(0.3)).toEqual(near(5, 5));
  });

  it('keeps its course in a section', () => {
    const { x, y } = arch.getPointAt(0.4);
    // A quarter of the section from 0.2 to 1 is 0.2 + 0.25 * 0.8 = 0.4 of the whole curve.
    expect(getBezierSection({ start, controlPoint: through, end, t1: 0.2, t2: 1 }).getPointAt(0.25)).toEqual(
      near(x, y),
    );
  });

  // The arch has y = 3.2 at both x = 2 and x = 8. The first box is crossed there on its left and
  // right sides, the third box twice on its top side. The flag picks the first or the last
  // crossing along the curve.
  it.each([
    ['the first of two sides', arch, rect(2, -9, 6, 20), true, near(2, 3.2)],
    ['the last of two sides', arch, rect(2, -9, 6, 20), false, near(8, 3.2)],
    ['the same side a second time', arch, rect(-5, 3.2, 20, 9), false, near(8, 3.2)],
    ['a straight line', getBezierFromPoints(start, null, end), rect(7, -1, 9, 2), false, near(7, 0)],
    ['a curve that is straight', getBezierFromPoints(start, getPoint(5, 0), end), rect(7, -1, 9, 2), true, near(7, 0)],
  ])('finds the crossing of %s', (_name, curve, box, first, expected) => {
    expect(getBezierIntersection(box, curve, first)).toMatchObject(expected);
  });

  // Between x = 4 and x = 6 the arch has a y of at least 4.8, while the first box ends at 2. The
  // second box only touches the starting point.
  it.each([
    ['under the arch', rect(4, 0, 2, 2)],
    ['at whose side it only starts', rect(-5, -1, 5, 2)],
  ])('finds no crossing with a rectangle %s', (_name, box) => {
    expect(getBezierIntersection(box, arch)).toBeUndefined();
  });
});

describe('rectangles', () => {
  // In the third case an `x` of 0 gives way to a `left` of 7, so the right edge is 7 + 3 = 10. The
  // fourth has far edges of 0, which must not be taken for missing ones.
  it.each([
    [{ left: 5, top: 5, right: 15, bottom: 25 }, [5, 5, 15, 25, 10, 20]],
    [Map({ x: 10, y: 20, width: 30, height: 40 }), [10, 20, 40, 60, 30, 40]],
    [{ x: 0, left: 7, width: 3 }, [7, 0, 10, 0, 3, 0]],
    [{ left: -4, top: -4, right: 0, bottom: 0 }, [-4, -4, 0, 0, 4, 4]],
    [{ x: 5, y: 5 }, [5, 5, 0, 0, -5, -5]],
    [undefined, [0, 0, 0, 0, 0, 0]],
  ])('completes %j', (shape, [left, top, right, bottom, width, height]) => {
    expect(asRect(shape)).toEqual({ x: left, y: top, left, top, right, bottom, width, height });
  });

  // In the last two cases the gaps are 3 across and 4 down, or the same the other way, which makes
  // 5 in a straight line.
  it.each([
    [rect(10, 0, 10, 10), null, 0],
    [rect(9, 9, 10, 10), rect(9, 9, 1, 1), 0],
    [rect(13, 14, 5, 5), null, 5],
    [rect(-8, -9, 5, 5), null, 5],
  ])('finds what a square shares with %j, and the gap to it', (other, shared, gap) => {
    expect([overlappingRect(SQUARE, other), distanceFromAnySide(SQUARE, other)]).toEqual([shared, gap]);
  });

  it('counts its edges as inside', () => {
    const points = [getPoint(10, 10), getPoint(5, 5), getPoint(10, 10.5)];
    // `map` also passes an index and the array, which the prepared function has to ignore.
    expect(points.map(containsPoint(SQUARE))).toEqual([true, true, false]);
    expect(points.map(pointIsOnPerimeter(SQUARE))).toEqual([true, false, false]);
  });

  it('bounds and moves lists of either kind', () => {
    expect(getBoundingRect([])).toEqual(rect(0, 0, 0, 0));
    // The squares move to (1, 2) and (21, 7), so the bounds reach from (1, 2) to (31, 17).
    expect(getBoundingRect(translateRects(getPoint(1, 2), List([SQUARE, rect(20, 5, 10, 10)])))).toEqual(
      rect(1, 2, 30, 15),
    );
  });

  // A rectangle that meets no other still gets its entry, with an empty list.
  it('links overlapping rectangles both ways', () => {
    expect(getRectOverlapGraph({ a: SQUARE, b: rect(5, 5, 10, 10), c: rect(50, 50, 1, 1) })).toEqual({
      a: ['b'],
      b: ['a'],
      c: [],
    });
  });

  it('grows by margins, and is pushed inside bounds', () => {
    expect(addMargins({ right: 2, bottom: 2 }, SQUARE)).toEqual(rect(0, 0, 12, 12));
    // The left and top margins move the corner as well as adding to the size.
    expect(addMargins({ left: 3, top: 1 }, SQUARE)).toEqual(rect(-3, -1, 13, 11));
    expect(addPadding(4, 0, SQUARE)).toEqual(rect(-4, 0, 18, 10));
    expect(clampWithinRect(rect(0, 0, 100, 100), rect(-5, 95, 10, 10))).toEqual(rect(0, 90, 10, 10));
    // `toBe` asks for the same object, so a rectangle that already fits must not be copied.
    expect(clampWithinRect(rect(0, 0, 100, 100), SQUARE)).toBe(SQUARE);
  });
});

describe('matrices', () => {
  const matrix = setTranslation(setScale(IDENTITY_MATRIX, 2), { x: 10.3, y: -7.76 });

  it('changes only what is named, and counts zero as a value', () => {
    // The x of 0 is written, while the y that is left out keeps its value.
    expect(getTranslation(setTranslation(matrix, { x: 0 }))).toEqual({ x: 0, y: -7.76 });
    // Only 10.3 exceeds its limit of 4; -7.76 is below it and stays.
    expect(getTranslation(limitTranslation(matrix, getPoint(4, 4)))).toEqual({ x: 4, y: -7.76 });
    expect([getScale(null), getScale(setScale(matrix, 0))]).toEqual([1, 0]);
  });

  it('scales a rectangle and then moves it', () => {
    // In steps of 0.5 the translation becomes (10.5, -8). The corner (1, 2) then lands on 2 + 10.5
    // = 12.5 and 4 - 8 = -4, and the size doubles.
    const corners = transformAllPoints(roundTranslation(matrix, 0.5), convertToRectPoints(rect(1, 2, 3, 4)));
    expect(convertToRect(corners)).toEqual(rect(12.5, -4, 6, 8));
  });
});
