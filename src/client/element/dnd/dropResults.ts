import { logger } from '../../logger/logger.ts';
import type { DropFn, DropMonitor, LocationFn } from './dndTypes.ts';
import { areDraggedItemsTaskListsWithoutHeadings, isDraggedItemATask } from './dropPredicates.ts';

export type DropProps = {
  /** False refuses every drop. */
  dropPermitted?: boolean;
  /** The zoom of the surface that takes the drop. */
  zoomScale?: number;
};

/** Whether a target inside this one has taken the drop already. */
export const hasDropBeenHandled = (monitor: DropMonitor) => monitor.didDrop();

const elementDropResultFn =
  <Props extends DropProps>(getLocation: LocationFn<Props>): DropFn<Props> =>
  (props, monitor, node) => ({
    location: getLocation(props, monitor, node),
    zoomScaleOnDropTarget: props.zoomScale,
    acceptedElementIds: monitor.getItem().draggedElementIds,
  });

/** A single to-do dropped outside a to-do list. */
const taskDropResultFn =
  <Props extends DropProps>(getLocation: LocationFn<Props>): DropFn<Props> =>
  (props, monitor, node) => ({ ...elementDropResultFn(getLocation)(props, monitor, node), wrapInTaskList: true });

/** A drop among the to-dos of a list. */
export const taskListDropResultFn =
  <Props extends DropProps>(getLocation: LocationFn<Props>): DropFn<Props> =>
  (props, monitor, node) => ({
    ...elementDropResultFn(getLocation)(props, monitor, node),
    unwrapTaskLists: areDraggedItemsTaskListsWithoutHeadings(monitor),
  });

const chooseBuilder = (monitor: DropMonitor) => (isDraggedItemATask(monitor) ? taskDropResultFn : elementDropResultFn);

/** The drop function of a target that holds elements: a canvas, a board, a column, an inbox. */
export const dropResultFn =
  <Props extends DropProps>(getLocation: LocationFn<Props>): DropFn<Props> =>
  (props, monitor, node) => {
    if (hasDropBeenHandled(monitor)) return undefined;
    if (props.dropPermitted === false) {
      logger.warn("You don't have the permission to modify that board.");
      return undefined;
    }
    return chooseBuilder(monitor)(getLocation)(props, monitor, node);
  };
