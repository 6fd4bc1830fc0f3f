import { isBoardLike } from '#common/elements/utils/elementTypeUtils.ts';
import { boardDropTargetConfig } from '../../element/board/boardDropTargetConfig.ts';
import type { DropMonitor } from '../../element/dnd/dndTypes.ts';
import { makeRootListDropTarget, type RootListDropTarget } from '../rootList/rootListDropTarget.ts';

export const takesOnlyBoards = (_props: unknown, monitor: DropMonitor) =>
  monitor.getItem().draggedElements?.every(isBoardLike) ?? false;

/** Boards take a place in the list. Anything else goes into the favourite that it is dropped on. */
export const favouriteDropTarget: typeof boardDropTargetConfig = {
  ...boardDropTargetConfig,
  canDrop: (props, monitor) =>
    !takesOnlyBoards(props, monitor) && Boolean(boardDropTargetConfig.canDrop?.(props, monitor)),
};

/** Around the list, a drag leaves its boards to the favourites, and all else where it was. */
export const favouritesDropTarget: RootListDropTarget = { ...makeRootListDropTarget(isBoardLike), takesFiles: false };
