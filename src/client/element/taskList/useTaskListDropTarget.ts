import { type RefObject, useState } from 'react';
import { DropHoverType } from '#common/elements/elementConstants.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getBranchRows, getPlaceInGap, type TaskRow } from '#common/taskLists/taskRows.ts';
import { deepEqual } from '#common/utils/equality.ts';
import type { DropMonitor } from '../dnd/dndTypes.ts';
import { onlyTaskPredicate, preventSnappedDragDrop } from '../dnd/dropPredicates.ts';
import { type DropProps, hasDropBeenHandled, taskListDropResultFn } from '../dnd/dropResults.ts';
import { type DropTargetConfig, useElementDropTarget } from '../dnd/useElementDropTarget.ts';

/** The indent in grid units, as Task.scss draws it. */
const INDENT = 2.7;

/** `top` is in pixels from the first row. */
type DropLine = { top: number; depth: number };
type ListProps = { listId: string; rows: TaskRow[]; gridSize: number; isEditable: boolean };
type TargetProps = ListProps & DropProps & { showLine: (line: DropLine) => void };

/** The place of a drop: the pointer's height picks the gap, and the left edge of what is dragged the depth. */
function findPlace({ listId, rows, gridSize }: ListProps, monitor: DropMonitor, node: HTMLElement) {
  const rowNodes = [...node.querySelectorAll<HTMLElement>('.task-rows > .Element')];
  const draggedRows = new Set(getBranchRows(rows, monitor.getItem().draggedElementIds ?? []));
  const staying = rows.flatMap((row, at) => (draggedRows.has(row) || !rowNodes[at] ? [] : { row, node: rowNodes[at] }));

  const y = monitor.getClientOffset()?.y ?? 0;
  const gap = staying.filter((each) => {
    const { top, height } = each.node.getBoundingClientRect();
    return top + height / 2 < y;
  }).length;
  const above = staying[gap - 1];

  const { left, width } = node.getBoundingClientRect();
  const step = (INDENT * gridSize * width) / node.offsetWidth;
  const steps = Math.round(((monitor.getSourceClientOffset()?.x ?? left) - left) / step);
  // Far to the right is no aim at a depth: that is simply somewhere on the row.
  const aboveDepth = above?.row.depth ?? 0;
  const depth = steps > aboveDepth + 2 ? aboveDepth : steps;

  const place = getPlaceInGap(
    staying.map(({ row }) => row),
    listId,
    gap,
    depth,
  );
  return { ...place, top: above ? above.node.offsetTop + above.node.offsetHeight : 0 };
}

const dropAmongTasks = taskListDropResultFn<TargetProps>((props, monitor, node) => {
  const { parentId, index } = findPlace(props, monitor, node);
  return buildListLocation({ listId: parentId, index });
});

const TASK_LIST_TARGET: DropTargetConfig<TargetProps> = {
  hoverType: DropHoverType.NONE,

  canDrop: (props, monitor) =>
    props.isEditable &&
    onlyTaskPredicate({ props, monitor }) &&
    preventSnappedDragDrop({ props, monitor }) &&
    !monitor.getItem().draggedElementIds?.includes(props.listId),

  hover(props, monitor, node) {
    if (!monitor.canDrop()) return;
    const { top, depth } = findPlace(props, monitor, node);
    props.showLine({ top, depth });
  },

  drop: (props, monitor, node) => (hasDropBeenHandled(monitor) ? undefined : dropAmongTasks(props, monitor, node)),
};

/** Takes to-dos, and the to-dos of lists without a title. Answers where they would land while they hover. */
export function useTaskListDropTarget(props: ListProps, nodeRef: RefObject<HTMLElement | null>) {
  const [line, setLine] = useState<DropLine>();
  const showLine = (next: DropLine) => setLine((shown) => (deepEqual(shown, next) ? shown : next));
  const { isHovered } = useElementDropTarget(TASK_LIST_TARGET, { ...props, showLine }, nodeRef);
  return isHovered ? line : undefined;
}
