import { canBeAColumnChild } from '#common/columns/columnUtils.ts';
import { DropHoverType, ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';
import type { ImQVElement, MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isListOutsideDrag, listDropLocationFn } from '../../list/dnd/listDropTargeting.ts';
import type { GetState } from '../../store/storeTypes.ts';
import { fitsInList } from '../dnd/boardDropResults.ts';
import type { DropMonitor } from '../dnd/dndTypes.ts';
import { isNativeDrag, preventSnappedDragDrop } from '../dnd/dropPredicates.ts';
import type { DropTargetConfig } from '../dnd/useElementDropTarget.ts';

export type ColumnDropProps = {
  elementId: string;
  element: ImQVElement;
  childElementIds: readonly string[];
  isCollapsed: boolean;
  isEditable: boolean;
};

export const fitsInColumn = (element: MaybeElement) => canBeAColumnChild(element) && fitsInList(element);

export const columnCanDrop = (props: { isEditable?: boolean }, monitor: DropMonitor) =>
  Boolean(props.isEditable && (isNativeDrag(monitor) || monitor.getItem().draggedElements?.some(fitsInColumn))) &&
  preventSnappedDragDrop({ props, monitor });

/** Whether the foot marks a drop. An empty column shows the place in its list, and the last child is there already. */
export function showHover(monitor: DropMonitor, props: Pick<ColumnDropProps, 'childElementIds' | 'isCollapsed'>) {
  const { childElementIds, isCollapsed } = props;
  if (!isCollapsed && childElementIds.length === 0) return false;
  if (monitor.getItemType() !== ELEMENT_DND_TYPE) return true;

  const element = monitor.getItem()?.element;
  return element !== undefined && getElementId(element) !== childElementIds.at(-1);
}

export const COLUMN_BOTTOM_TARGET: DropTargetConfig<ColumnDropProps & { getState: GetState }> = {
  hoverType: DropHoverType.NONE,
  takesFiles: true,
  isHovered: (monitor, props) => monitor.isOver() && monitor.canDrop() && showHover(monitor, props),

  canDrop: (props, monitor) =>
    columnCanDrop(props, monitor) && isListOutsideDrag(props.getState(), props.elementId, monitor),

  drop(props, monitor, node) {
    // The drag may have crossed a list on its way here.
    monitor.getItem().index = undefined;
    return listDropLocationFn({ ...props, listId: props.elementId }, monitor, node);
  },
};
