import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementLike, MaybeElement } from '#common/elements/elementModel.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getCollapsed, getElementIds, getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAnnotation, isCommentThread, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { difference } from '#common/maths/geometry/point.ts';
import { getBoundingRect } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { positionPixelsToGridPoints } from '../../utils/grid/gridUtils.ts';
import type { DropFn, LocationFn } from './dndTypes.ts';
import { type DropProps, dropResultFn } from './dropResults.ts';

/** `element` is the board, or the alias of a board, that takes the drop. */
type BoardDropProps = DropProps & { element: ElementLike };

/** The margin, in grid units, of a group that is dropped onto a closed board's canvas. */
const DEFAULT_ELEMENT_POSITION = { x: 5, y: 5 } as const;

const getBoardId = (element: ElementLike) => getLinkedElementId(element) ?? '';

export const fitsInList = (element: MaybeElement) =>
  !isLine(element) && !isAnnotation(element) && !(isCommentThread(element) && getCollapsed(element));

const getElementInboxLocation: LocationFn<BoardDropProps> = ({ element }) =>
  buildListLocation({ listId: getBoardId(element) });

const getElementCanvasLocation: LocationFn<BoardDropProps & { gridSize: number }> = (
  { element, gridSize },
  monitor,
) => {
  const offsets = Object.values(monitor.getItem().unscaledElementOffsetsMap ?? {});
  // Each element adds its own offset later, which brings the group's corner back to the margin.
  const position = difference(positionPixelsToGridPoints(getBoundingRect(offsets), gridSize), DEFAULT_ELEMENT_POSITION);
  return { parentId: getBoardId(element), section: BoardSection.CANVAS, position };
};

export const canvasDropResultFn = dropResultFn(getElementCanvasLocation);

export const inboxDropResultFn: DropFn<BoardDropProps> = (props, monitor, node) => {
  const result = dropResultFn(getElementInboxLocation)(props, monitor, node);
  const { draggedElements } = monitor.getItem();
  return (
    result && { ...result, acceptedElementIds: draggedElements && getElementIds(draggedElements.filter(fitsInList)) }
  );
};
