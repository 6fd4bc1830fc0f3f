/*
 * Compares rectangles with points and with each other, and derives shared and enclosing
 * rectangles. Everything is read through the edge getters, so a shape may state its far edges or
 * only its size. Containment allows equal edges, while overlap uses strict comparisons.
 */
import { curry2 } from '../../curry.ts';
import { getX, getY } from '../dimensionUtil.ts';
import type { Rect, Shape } from '../geometryTypes.ts';
import { asRect, getBottom, getLeft, getRight, getTop } from './rectPropertyUtils.ts';

/**
 * Only the edges count, so shapes with different fields can be equal, but they must match exactly,
 * without a tolerance.
 */
export const isEqual = (a: Shape, b: Shape) =>
  [getLeft, getRight, getTop, getBottom].every((getEdge) => getEdge(a) === getEdge(b));

/** The edges belong to the rectangle. */
export const containsPoint = curry2((rect: Shape, point: Shape) => {
  if (!rect || !point) return false;
  const [x, y] = [getX(point), getY(point)];
  return getLeft(rect) <= x && x <= getRight(rect) && getTop(rect) <= y && y <= getBottom(rect);
});

/**
 * Equal rectangles contain each other, as shared edges are allowed.
 */
export const containsRect = curry2(
  (outer: Shape, inner: Shape) =>
    getLeft(inner) >= getLeft(outer) &&
    getRight(inner) <= getRight(outer) &&
    getTop(inner) >= getTop(outer) &&
    getBottom(inner) <= getBottom(outer),
);

/**
 * Containment has to come first: a point can be level with an edge and still lie beyond its end,
 * as (10, 10.5) does for a square from 0 to 10.
 */
export const pointIsOnPerimeter = curry2(
  (rect: Shape, point: Shape) =>
    containsPoint(rect, point) &&
    ([getLeft(rect), getRight(rect)].includes(getX(point)) || [getTop(rect), getBottom(rect)].includes(getY(point))),
);

/** Sharing only an edge or a corner is no overlap. */
export const isOverlapping = curry2(
  (a: Shape, b: Shape) =>
    !!a &&
    !!b &&
    getRight(a) > getLeft(b) &&
    getBottom(a) > getTop(b) &&
    getRight(b) > getLeft(a) &&
    getBottom(b) > getTop(a),
);

/**
 * The inner one of each pair of edges bounds the shared part: 0 to 10 and 9 to 19 share 9 to 10.
 */
export const overlappingRect = curry2((a: Shape, b: Shape) =>
  isOverlapping(a, b)
    ? asRect({
        left: Math.max(getLeft(a), getLeft(b)),
        top: Math.max(getTop(a), getTop(b)),
        right: Math.min(getRight(a), getRight(b)),
        bottom: Math.min(getBottom(a), getBottom(b)),
      })
    : null,
);

/** A missing entry counts as an empty rectangle at the origin. */
export function getBoundingRect(rects: Iterable<Shape> | null | undefined): Rect {
  // The bounds start inside out, so that the first rectangle replaces all four values.
  const bounds = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity };
  for (const rect of rects ?? []) {
    bounds.left = Math.min(bounds.left, getLeft(rect));
    bounds.top = Math.min(bounds.top, getTop(rect));
    bounds.right = Math.max(bounds.right, getRight(rect));
    bounds.bottom = Math.max(bounds.bottom, getBottom(rect));
  }
  // A left edge that is still Infinity means that the loop met nothing; `asRect(null)` then gives
  // zeros in place of infinite edges.
  return asRect(bounds.left === Infinity ? null : bounds);
}

export const getSimpleBoundingRect = (a: Shape, b: Shape) => getBoundingRect([a, b]);
