import type { DragDropMonitor } from 'dnd-core';
import { type RefObject, useState } from 'react';
import { useDragDropManager } from 'react-dnd';
import { DropHoverType } from '#common/elements/elementConstants.ts';
import { scrollNearEdges } from '../../canvas/dnd/edgeScroll.ts';
import { useZoomContext } from '../../canvas/zoom/zoomContext.ts';
import { isNativeDrag } from '../../element/dnd/dropPredicates.ts';
import { type DropTargetConfig, useElementDropTarget } from '../../element/dnd/useElementDropTarget.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { GetState } from '../../store/storeTypes.ts';
import { getIsReplaceModeActive, isAttachModeSelector } from '../../utils/dnd/draggingSelector.ts';
import { getParentScrollableSection } from '../../utils/dom/scrollableParents.ts';
import type { ListProps } from '../listTypes.ts';
import {
  holdsTasks,
  isListOutsideDrag,
  type ListHoverProps,
  listDropHoverFn,
  listDropLocationFn,
} from './listDropTargeting.ts';
import type { ListElementManager } from './listElementManager.ts';

type TargetProps = ListProps & ListHoverProps & { getState: GetState; drag: DragDropMonitor };

/** The target that takes the drop: the innermost one under the pointer may refuse, as a column does another column. */
const getTakingTargetId = (drag: DragDropMonitor) => drag.getTargetIds().findLast((id) => drag.canDropOnTarget(id));

const LIST_TARGET: DropTargetConfig<TargetProps> = {
  hoverType: DropHoverType.NONE,
  takesFiles: true,
  isHovered: (monitor, { drag }) => monitor.isOver() && getTakingTargetId(drag) === monitor.getHandlerId(),
  canDrop: (props, monitor) =>
    !(isNativeDrag(monitor) && holdsTasks(props.element)) &&
    (props.listCanDropFn?.(props, monitor) ?? Boolean(props.isEditable)) &&
    isListOutsideDrag(props.getState(), props.listId, monitor),
  drop: listDropLocationFn,

  hover(props, monitor, node) {
    listDropHoverFn(props, monitor, node);
    const section = getParentScrollableSection(node);
    if (section) scrollNearEdges(section, () => (monitor.isOver() ? monitor.getClientOffset() : null));
  },
};

/** `hoveredIndex` is where the drop place is to be shown, if anywhere. */
export function useListDropTarget(
  props: ListProps,
  { getRangeArray }: ListElementManager,
  nodeRef: RefObject<HTMLElement | null>,
) {
  const { getContextZoomScale } = useZoomContext();
  const { getState } = useAppStore();
  const drag = useDragDropManager().getMonitor();
  const [lastIndex, setHoveredIndex] = useState<number>();
  const targetProps = { ...props, getState, drag, getRangeArray, getContextZoomScale, setHoveredIndex };
  const { isHovered: isOver } = useElementDropTarget(LIST_TARGET, targetProps, nodeRef);
  // A drag that has rested on an element is taken by that, as a picture or as a pin.
  const isTakenByElement = useAppSelector((state) => getIsReplaceModeActive(state) || isAttachModeSelector(state));
  const isHovered = isOver && !isTakenByElement;

  return { isHovered, hoveredIndex: isHovered ? lastIndex : undefined };
}
