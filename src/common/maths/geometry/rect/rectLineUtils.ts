/*
 * Turns the sides of a rectangle into line segments. `makeGetLineFn` makes one getter for each
 * side, and both the lookup by edge name and `getSides` go through these getters.
 */
import { curry2 } from '../../curry.ts';
import type { LineSegment, Shape } from '../geometryTypes.ts';
import { getLine } from '../line.ts';
import { getPoint } from '../point.ts';
import { RECT_EDGES, type RectEdge } from './rectConstants.ts';
import { getBottom, getLeft, getRight, getTop } from './rectPropertyUtils.ts';

type Accessor = (rect: Shape) => number;

export type Sides = Record<RectEdge, LineSegment>;

/**
 * The accessors come in the order start x, start y, end x, end y, and are read anew for each
 * rectangle.
 */
export const makeGetLineFn = (x1: Accessor, y1: Accessor, x2: Accessor, y2: Accessor) => (rect: Shape) =>
  getLine(getPoint(x1(rect), y1(rect)), getPoint(x2(rect), y2(rect)));

// The lines run from left to right, and from top to bottom.
export const getTopLine = makeGetLineFn(getLeft, getTop, getRight, getTop);
export const getRightLine = makeGetLineFn(getRight, getTop, getRight, getBottom);
export const getBottomLine = makeGetLineFn(getLeft, getBottom, getRight, getBottom);
export const getLeftLine = makeGetLineFn(getLeft, getTop, getLeft, getBottom);

export const RECT_SIDE_LINE_GETTERS = {
  top: getTopLine,
  right: getRightLine,
  bottom: getBottomLine,
  left: getLeftLine,
};

/**
 * Checks own keys only, so an inherited name such as `toString` is no edge.
 */
const isRectEdge = (name: string): name is RectEdge => Object.hasOwn(RECT_EDGES, name);

/**
 * The edge may be any string; an unknown one gives null and not an error.
 */
export const getEdgeLine = curry2((edge: string, rect: Shape) =>
  isRectEdge(edge) ? RECT_SIDE_LINE_GETTERS[edge](rect) : null,
);

export const getSides = (rect: Shape): Sides => ({
  top: getTopLine(rect),
  right: getRightLine(rect),
  bottom: getBottomLine(rect),
  left: getLeftLine(rect),
});
