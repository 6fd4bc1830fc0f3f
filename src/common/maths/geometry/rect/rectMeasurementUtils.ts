import { curry2 } from '../../curry.ts';
import type { Shape } from '../geometryTypes.ts';
import { getBottom, getLeft, getRight, getTop } from './rectPropertyUtils.ts';

/** The straight gap between two rectangles; 0 when they overlap or touch. */
export const distanceFromAnySide = curry2((a: Shape, b: Shape) =>
  Math.hypot(
    Math.max(0, getLeft(a) - getRight(b), getLeft(b) - getRight(a)),
    Math.max(0, getTop(a) - getBottom(b), getTop(b) - getBottom(a)),
  ),
);
