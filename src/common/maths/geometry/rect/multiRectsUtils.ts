/*
 * Applies the functions for one rectangle to a whole list. It uses only `some` and `map`, which
 * arrays and immutable lists share.
 */
import type { List } from 'immutable';
import type { Shape } from '../geometryTypes.ts';
import { containsPoint } from './rectComparisonUtils.ts';
import { translate } from './rectTransformationUtils.ts';

type RectList = readonly Shape[] | List<Shape>;

export const anyRectsContainsPoint = (rects: RectList | null | undefined, point: Shape) =>
  !!rects?.some((rect) => containsPoint(rect, point));

/** Answers the kind of list that it is given. */
export function translateRects(offset: Shape, rects: RectList | null | undefined): RectList | null {
  if (!rects) return null;
  // Without an offset the caller gets the very same list back, not a copy.
  return offset ? rects.map((rect) => translate(offset, rect)) : rects;
}
