import { DropHoverType } from '#common/elements/elementConstants.ts';
import { buildTrashLocation, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { DropTargetConfig } from '../../../element/dnd/useElementDropTarget.ts';
import { DRAG_PREVIEW_ID } from '../../../reducers/draggingConstants.ts';

/** The drag source makes the moves, and lets go of the elements that leave the board. */
export const trashDropTarget: DropTargetConfig<{ currentBoardId: string }> = {
  hoverType: DropHoverType.TRASH,

  canDrop(_props, monitor) {
    const { draggedElements = [], draggedElementIds = [] } = monitor.getItem();
    return !draggedElementIds.includes(DRAG_PREVIEW_ID) && !draggedElements.every(isElementInTrashSection);
  },

  drop: ({ currentBoardId }, monitor) => ({
    acceptedElementIds: monitor.getItem().draggedElementIds,
    location: buildTrashLocation({ currentBoardId, addedDate: getCurrentTime() }),
  }),
};
