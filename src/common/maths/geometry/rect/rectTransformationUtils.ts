/*
 * Moves, grows and clamps rectangles without changing the ones given. Both translations work out a
 * new top left corner and leave the rest to `moveTo`, which carries the size over.
 */
import { curry2, curry3 } from '../../curry.ts';
import { getX, getY } from '../dimensionUtil.ts';
import type { Margins, Rect, Shape } from '../geometryTypes.ts';
import { difference, translate as translatePoint } from '../point.ts';
import { asRect, getHeight, getWidth } from './rectPropertyUtils.ts';

/**
 * The far edges are not copied but worked out anew from the size, so they cannot keep their old
 * place.
 */
export const moveTo = (point: Shape, rect: Shape) =>
  asRect({ x: getX(point), y: getY(point), width: getWidth(rect), height: getHeight(rect) });

export const translate = curry2((offset: Shape, rect: Shape) => moveTo(translatePoint(offset, rect), rect));

export const reverseTranslate = curry2((offset: Shape, rect: Shape) => moveTo(difference(offset, rect), rect));

/** A negative margin shrinks. */
export const addMargins = curry2((margins: Partial<Margins>, rect: Shape) => {
  // The margins are read as if they were the edges of a rectangle, which turns each missing one
  // into 0.
  const { top, right, bottom, left } = asRect(margins);
  return asRect({
    x: getX(rect) - left,
    y: getY(rect) - top,
    width: getWidth(rect) + left + right,
    height: getHeight(rect) + top + bottom,
  });
});

export const addPadding = curry3((px: number, py: number, rect: Shape) =>
  addMargins({ top: py, right: px, bottom: py, left: px }, rect),
);

/** Moves the rectangle, never resizes it. One that needs no moving is answered as it is. */
export function clampWithinRect<Given extends Shape>(bounds: Shape, rect: Given): Given | Rect {
  if (!bounds || !rect) return rect;

  const [outer, inner] = [asRect(bounds), asRect(rect)];
  // On each axis the first part pushes forward and the second pulls back. In bounds from 0 to 100,
  // a span from -5 to 5 moves by 5, and one from 95 to 105 by -5.
  const x = Math.max(0, outer.left - inner.left) - Math.max(0, inner.right - outer.right);
  const y = Math.max(0, outer.top - inner.top) - Math.max(0, inner.bottom - outer.bottom);
  return x || y ? translate({ x, y }, rect) : rect;
}
