/*
 * Completes shapes that state only some of their edges and sizes. A far edge comes from its own
 * field or from near edge plus extent, and a size from its own field or from the distance between
 * edges.
 */
import { prop } from '#common/utils/immutableHelper.ts';
import { asNum, getX, getY } from '../dimensionUtil.ts';
import type { Rect, Shape } from '../geometryTypes.ts';

function getFarEdge(rect: Shape, edge: string, extent: string, getNearEdge: (rect: Shape) => number) {
  // The extent is read raw, because `getWidth` falls back to `getRight` and the two would call
  // each other forever. A stated edge of 0 is falsy and reaches the sum, where a missing extent
  // gives NaN, which reads as 0 again.
  return asNum(prop(edge, rect)) || asNum(getNearEdge(rect) + (prop<number>(extent, rect) ?? Number.NaN));
}

export const getLeft = (rect: Shape) => getX(rect);
export const getTop = (rect: Shape) => getY(rect);
export const getRight = (rect: Shape) => getFarEdge(rect, 'right', 'width', getLeft);
export const getBottom = (rect: Shape) => getFarEdge(rect, 'bottom', 'height', getTop);
export const getWidth = (rect: Shape) => asNum(prop('width', rect)) || getRight(rect) - getLeft(rect);
export const getHeight = (rect: Shape) => asNum(prop('height', rect)) || getBottom(rect) - getTop(rect);

/** A bare point is no rectangle: its far edges read as 0, so its size comes out negative. */
export function asRect(rect: Shape): Rect {
  const [left, top] = [getLeft(rect), getTop(rect)];
  return {
    x: left,
    y: top,
    top,
    right: getRight(rect),
    bottom: getBottom(rect),
    left,
    width: getWidth(rect),
    height: getHeight(rect),
  };
}
