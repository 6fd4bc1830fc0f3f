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

/** Where the pointer holds a new element, from its corner. */
const DEFAULT_NEW_ELEMENT_DRAG_OFFSET_GRID_UNITS = { x: 3, y: 3 };

const getIconViewIconCentreOffset = (gridSize: number): Point =>
  scale(gridSize, { x: DEFAULT_ICON_VIEW_WIDTH / 2, y: DEFAULT_ICON_VIEW_WIDTH / 2 });

// These offsets lead from the pointer to the top left corner of a new element.

const getNewIconViewIconCentreOffset = (gridSize: number) => scale(-1, getIconViewIconCentreOffset(gridSize));

const getNewLineDragOffset = (gridSize: number) =>
  scale(-gridSize, { x: DEFAULT_LINE_WIDTH / 2, y: DEFAULT_LINE_HEIGHT / 2 });

const getDefaultDragDropPosition = (gridSize: number) => scale(-gridSize, DEFAULT_NEW_ELEMENT_DRAG_OFFSET_GRID_UNITS);

export type GetElementOffset = (args: { element: ElementLike; gridSize: number }) => Point;

export const getDefaultElementOffset: GetElementOffset = ({ element, gridSize }) => {
  if (isIconViewLike(element)) return getNewIconViewIconCentreOffset(gridSize);
  return isLine(element) ? getNewLineDragOffset(gridSize) : getDefaultDragDropPosition(gridSize);
};

/** A finger takes a sheet by the middle of its upper edge, so that it can be seen. */
export const getMobileElementOffset: GetElementOffset = ({ element, gridSize }) => {
  if (isIconViewLike(element) || isLine(element)) return getDefaultElementOffset({ element, gridSize });
  const grip = isColorSwatch(element)
    ? { x: COLOR_SWATCH_DEFAULT_WIDTH_GRID / 2, y: COLOR_SWATCH_DEFAULT_HEIGHT_GRID / 2 }
    : { x: ELEMENT_DEFAULT_WIDTH / 2, y: DEFAULT_NEW_ELEMENT_DRAG_OFFSET_GRID_UNITS.y };
  return scale(-gridSize, grip);
};

type DragOriginArgs = {
  item: Pick<ElementDragItem, 'element' | 'fromList'>;
  gridSize: number;
  initialClientOffset: Point;
  initialSourceClientOffset: Point;
};

const sourceIsIconViewInList = ({ item }: Pick<DragOriginArgs, 'item'>) =>
  item.fromList && isIconViewLike(item.element);

/** Where the pointer holds the preview. A wide row of a list turns into an icon, which is held at its centre. */
export const getElementDragOrigin = ({ gridSize, ...start }: DragOriginArgs): Point =>
  sourceIsIconViewInList(start)
    ? getIconViewIconCentreOffset(gridSize)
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
