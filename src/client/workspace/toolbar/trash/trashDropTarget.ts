import type { DropMonitor } from '#client/element/dnd/dndTypes.ts';
import type { DropTargetConfig } from '#client/element/dnd/useElementDropTarget.ts';
import type { GetState } from '#client/store/storeTypes.ts';
import { DRAG_PREVIEW_ID } from '#client/utils/dnd/draggingConstants.ts';
import { DropHoverType } from '#common/elements/elementConstants.ts';
import { buildTrashLocation, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { getRootListIdAround } from '../../rootList/rootListSelector.ts';

type TrashProps = { currentBoardId: string; getState: GetState };

function canDropHandler(_props: TrashProps, monitor: DropMonitor) {
  const { draggedElements = [], draggedElementIds = [] } = monitor.getItem();
  return !draggedElementIds.includes(DRAG_PREVIEW_ID) && !draggedElements.every(isElementInTrashSection);
}

/** The drag source makes the moves, and lets go of the elements that leave the board. */
function trashDropTargetHandler({ currentBoardId, getState }: TrashProps, monitor: DropMonitor) {
  const { draggedElementIds, element } = monitor.getItem();
  const boardId = getRootListIdAround(getState(), element) ?? currentBoardId;
  return {
    acceptedElementIds: draggedElementIds,
    location: buildTrashLocation({ currentBoardId: boardId, addedDate: getCurrentTime() }),
  };
}

export const trashDropTarget: DropTargetConfig<TrashProps> = {
  hoverType: DropHoverType.TRASH,
  canDrop: canDropHandler,
  drop: trashDropTargetHandler,
};
