/*
 * Finds the corners, the middles of the sides and the center of a rectangle. Each point pairs one
 * horizontal with one vertical reading, taken from the edge getters or from the two center
 * functions, so edges and sizes are interpreted in one place.
 */
import type { Shape } from '../geometryTypes.ts';
import { getPoint } from '../point.ts';
import { RECT_CORNERS } from './rectConstants.ts';
import { getBottom, getHeight, getLeft, getRight, getTop, getWidth } from './rectPropertyUtils.ts';

/**
 * Half the width is added to the left edge: left 10 and width 30 give 25.
 */
export const getHorizontalCenter = (rect: Shape) => getLeft(rect) + getWidth(rect) / 2;
export const getVerticalCenter = (rect: Shape) => getTop(rect) + getHeight(rect) / 2;

export const getTopLeft = (rect: Shape) => getPoint(getLeft(rect), getTop(rect));
export const getOrigin = getTopLeft;
export const getTopCenter = (rect: Shape) => getPoint(getHorizontalCenter(rect), getTop(rect));
export const getTopRight = (rect: Shape) => getPoint(getRight(rect), getTop(rect));
export const getRightCenter = (rect: Shape) => getPoint(getRight(rect), getVerticalCenter(rect));
export const getBottomRight = (rect: Shape) => getPoint(getRight(rect), getBottom(rect));
export const getBottomCenter = (rect: Shape) => getPoint(getHorizontalCenter(rect), getBottom(rect));
export const getBottomLeft = (rect: Shape) => getPoint(getLeft(rect), getBottom(rect));
export const getLeftCenter = (rect: Shape) => getPoint(getLeft(rect), getVerticalCenter(rect));
export const getRectCenterPoint = (rect: Shape) => getPoint(getHorizontalCenter(rect), getVerticalCenter(rect));

/**
 * The default serves `BOTTOM_LEFT` and every unknown name too, so a misspelt corner yields a point
 * without any error.
 */
export function getCornerPoint(corner: string, rect: Shape) {
  switch (corner) {
    case RECT_CORNERS.TOP_LEFT:
      return getTopLeft(rect);
    case RECT_CORNERS.TOP_RIGHT:
      return getTopRight(rect);
    case RECT_CORNERS.BOTTOM_RIGHT:
      return getBottomRight(rect);
    default:
      return getBottomLeft(rect);
  }
}
