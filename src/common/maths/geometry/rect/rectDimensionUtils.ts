/*
 * Derives area and perimeter from the width and height of a shape.
 */
import type { Shape } from '../geometryTypes.ts';
import { getHeight, getWidth } from './rectPropertyUtils.ts';

export const getArea = (rect: Shape) => getWidth(rect) * getHeight(rect);
export const getPerimeter = (rect: Shape) => 2 * getWidth(rect) + 2 * getHeight(rect);
