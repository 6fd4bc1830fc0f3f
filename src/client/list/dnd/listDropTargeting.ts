import { getFullPath } from '#common/dataStructures/treeUtils.ts';
import type { ElementLike, MaybeElement } from '#common/elements/elementModel.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { isColumn, isTask, isTaskList } from '#common/elements/utils/elementTypeUtils.ts';
import { fitsInList } from '../../element/dnd/boardDropResults.ts';
import type { DropFn, DropMonitor, LocationFn } from '../../element/dnd/dndTypes.ts';
import { dontDropOnSelfPredicate } from '../../element/dnd/dropPredicates.ts';
import {
  type DropProps,
  dropResultFn,
  hasDropBeenHandled,
  taskListDropResultFn,
} from '../../element/dnd/dropResults.ts';
import { parentIdMapSelector } from '../../element/selectors/elementGraphSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import type { ListProps } from '../listTypes.ts';
import { getRangeIndex, type ListElementManager } from './listElementManager.ts';

type ListDropProps = DropProps & Pick<ListProps, 'listId' | 'childElementIds' | 'element'>;

export type ListHoverProps = Pick<ListProps, 'childElementIds' | 'showPlaceholderForDraggedElement'> & {
  getRangeArray: ListElementManager['getRangeArray'];
  getContextZoomScale: () => number;
  /** Without an index, no drop place is shown. */
  setHoveredIndex: (index?: number) => void;
};

/** Follows the pointer over a list, and leaves the place in the dragged item for the drop. */
export function listDropHoverFn(props: ListHoverProps, monitor: DropMonitor, node: Element) {
  const pointer = monitor.getClientOffset();
  if (!pointer || !monitor.canDrop()) return;

  const item = monitor.getItem();
  const { draggedElementIds = [], dragStartTimestamp } = item;
  const y = pointer.y - node.getBoundingClientRect().top;
  const ranges = props.getRangeArray(dragStartTimestamp);
  const index = getRangeIndex(y, ranges, props.getContextZoomScale(), draggedElementIds);

  const ownIndex = draggedElementIds.length === 1 ? props.childElementIds.indexOf(draggedElementIds[0] ?? '') : -1;
  const isOwnPlace = ownIndex >= 0 && (index === ownIndex || index === ownIndex + 1);

  item.index = isOwnPlace ? ownIndex : index;
  props.setHoveredIndex(isOwnPlace && !props.showPlaceholderForDraggedElement ? undefined : item.index);
}

/** A drag can open the very board that it carries, and so come to rest over a list inside it. */
export function isListOutsideDrag(state: RootState, listId: string, monitor: DropMonitor) {
  const targetBranchIds = getFullPath(parentIdMapSelector(state), listId);
  return dontDropOnSelfPredicate({ props: { targetBranchIds }, monitor });
}

const getLocationOnList: LocationFn<ListDropProps> = ({ listId, childElementIds }, monitor) =>
  buildListLocation({ listId, index: monitor.getItem().index ?? childElementIds.length });

function getAcceptedElementIds(listElement: MaybeElement, monitor: DropMonitor) {
  const isAccepted = (dragged: ElementLike) => fitsInList(dragged) && !(isColumn(listElement) && isColumn(dragged));
  const { draggedElements } = monitor.getItem();
  return draggedElements && getElementIds(draggedElements.filter(isAccepted));
}

export const holdsTasks = (listElement: MaybeElement) => isTask(listElement) || isTaskList(listElement);

export const listDropLocationFn: DropFn<ListDropProps> = (props, monitor, node) => {
  if (hasDropBeenHandled(monitor)) return undefined;

  const result = (holdsTasks(props.element) ? taskListDropResultFn : dropResultFn)(getLocationOnList)(
    props,
    monitor,
    node,
  );
  return result && { ...result, acceptedElementIds: getAcceptedElementIds(props.element, monitor) };
};
