import {
  COLOR_SWATCH_DEFAULT_HEIGHT_GRID,
  COLOR_SWATCH_DEFAULT_WIDTH_GRID,
} from '#common/colorSwatches/colorSwatchesConstants.ts';
import { DEFAULT_ICON_VIEW_WIDTH, ELEMENT_DEFAULT_WIDTH } from '#common/elements/elementConstants.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import { isElementAttached } from '#common/elements/utils/elementLocationUtils.ts';
import { getCollapsed } from '#common/elements/utils/elementPropertyUtils.ts';
import { isColorSwatch, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { DEFAULT_LINE_HEIGHT, DEFAULT_LINE_WIDTH } from '#common/lines/lineConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, scale, translate } from '#common/maths/geometry/point.ts';
import type { ElementDragItem } from './dndTypes.ts';

export const NO_DRAG_OFFSET: Readonly<Point> = { x: 0, y: 0 };

// Where the pointer holds a new element, in grid units from its corner.
const DEFAULT_NEW_ELEMENT_DRAG_OFFSET_GRID_UNITS = { x: 3, y: 3 };
const ICON_CENTRE = { x: DEFAULT_ICON_VIEW_WIDTH / 2, y: DEFAULT_ICON_VIEW_WIDTH / 2 };
const LINE_CENTRE = { x: DEFAULT_LINE_WIDTH / 2, y: DEFAULT_LINE_HEIGHT / 2 };
const SWATCH_CENTRE = { x: COLOR_SWATCH_DEFAULT_WIDTH_GRID / 2, y: COLOR_SWATCH_DEFAULT_HEIGHT_GRID / 2 };
const TOP_MIDDLE = { x: ELEMENT_DEFAULT_WIDTH / 2, y: DEFAULT_NEW_ELEMENT_DRAG_OFFSET_GRID_UNITS.y };

/** From the pointer to the top left corner of a new element. */
export type GetElementOffset = (args: { element: ElementLike; gridSize: number }) => Point;

function getCentreGrip(element: ElementLike) {
  if (isIconViewLike(element)) return ICON_CENTRE;
  return isLine(element) ? LINE_CENTRE : undefined;
}

export const getDefaultElementOffset: GetElementOffset = ({ element, gridSize }) =>
  scale(-gridSize, getCentreGrip(element) ?? DEFAULT_NEW_ELEMENT_DRAG_OFFSET_GRID_UNITS);

export const getMobileElementOffset: GetElementOffset = ({ element, gridSize }) =>
  scale(-gridSize, getCentreGrip(element) ?? (isColorSwatch(element) ? SWATCH_CENTRE : TOP_MIDDLE));

type DragOriginArgs = {
  item: Pick<ElementDragItem, 'element' | 'fromList'>;
  gridSize: number;
  initialClientOffset: Point;
  initialSourceClientOffset: Point;
};

/** Where the pointer holds the preview. A wide row of a list turns into an icon, which is held at its centre. */
export const getElementDragOrigin = ({ item, gridSize, ...start }: DragOriginArgs): Point =>
  item.fromList && isIconViewLike(item.element)
    ? scale(gridSize, ICON_CENTRE)
    : difference(start.initialSourceClientOffset, start.initialClientOffset);

/** An open thread lands at the pointer; a collapsed or attached one at the corner of its preview. */
export function getCommentThreadDropPosition(
  element: ElementLike,
  sourceClientOffset: Point,
  scaledGrabOffset?: Point | null,
  scaledCustomDragOffset?: Point,
): Point {
  if (getCollapsed(element) || isElementAttached(element)) return sourceClientOffset;
  const pointer = translate(scaledGrabOffset ?? NO_DRAG_OFFSET, sourceClientOffset);
  return translate(scaledCustomDragOffset ?? NO_DRAG_OFFSET, pointer);
}
