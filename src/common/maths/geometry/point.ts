/*
 * Does arithmetic on points and on other shapes whose position `getX` and `getY` can read. The
 * curried functions take the factor or offset first, so one can be prepared and then applied to
 * many shapes. Functions that go through `mapFields` keep the record's other fields, while those
 * that end in `getPoint` answer a bare position.
 */
import { curry2 } from '../curry.ts';
import { roundToStep as roundNumberToStep } from '../roundToStep.ts';
import { getX, getY } from './dimensionUtil.ts';
import type { Point, Shape } from './geometryTypes.ts';
import { mapFields, type Numbers, roundUpVals, roundVals } from './geometryUtils.ts';

type Scaling = {
  <Fields extends Numbers>(factor: number, record: Fields): Fields;
  (factor: number): <Fields extends Numbers>(record: Fields) => Fields;
};

export const getPoint = (x: number, y: number): Point => ({ x, y });

/**
 * A missing shape comes back as it is, and does not become a point at the origin.
 */
export function asPoint(shape: object): Point;
export function asPoint(shape: Shape): Point | null | undefined;
export function asPoint(shape: Shape) {
  return shape && getPoint(getX(shape), getY(shape));
}

// The next four functions change every field, so they serve sizes and rectangles as well.
export const scale = curry2((factor: number, record: Numbers) =>
  mapFields(record, (value) => value * factor),
) as Scaling;
/**
 * Undoes `scale` with the same factor. The factor must not be 0, since 1 / 0 is Infinity.
 */
export const reverseScale = curry2((factor: number, record: Numbers) => scale(1 / factor, record)) as Scaling;
export const round = roundVals;
export const roundUp = roundUpVals;

/**
 * An undefined step falls back to the default of 1, which rounds to whole numbers.
 */
export const roundToStep = (step: number | undefined, point: Shape) =>
  getPoint(roundNumberToStep(getX(point), step), roundNumberToStep(getY(point), step));

export const translate = curry2((offset: Shape, point: Shape) =>
  getPoint(getX(point) + getX(offset), getY(point) + getY(offset)),
);

/** The way from `a` to `b`; also `b` with the offset `a` taken back. */
export const difference = curry2((a: Shape, b: Shape) => getPoint(getX(b) - getX(a), getY(b) - getY(a)));

export const getDistanceSquared = (a: Shape, b: Shape) => (getX(a) - getX(b)) ** 2 + (getY(a) - getY(b)) ** 2;
export const getDistance = (a: Shape, b: Shape) => Math.sqrt(getDistanceSquared(a, b));

/**
 * Comparing squares saves the root. The threshold itself is already too far: (0, 0) and (3, 4)
 * with 5 ask whether 25 < 25.
 */
export const getArePointsClose = (a: Shape, b: Shape, threshold: number) =>
  !!a && !!b && getDistanceSquared(a, b) < threshold ** 2;

export const equals = (a: Point, b: Point) => a.x === b.x && a.y === b.y;

/** The angle in radians; positive is clockwise on the screen. */
export const getAngleBetween = (a: Point, b: Point) => Math.atan2(b.y - a.y, b.x - a.x);

export const getVectorMagnitude = ({ x, y }: Point) => Math.hypot(x, y);
