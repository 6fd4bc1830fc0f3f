import { DropHoverType } from '#common/elements/elementConstants.ts';
import { buildTrashLocation, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { DropTargetConfig } from '../../../element/dnd/useElementDropTarget.ts';
import { DRAG_PREVIEW_ID } from '../../../reducers/draggingConstants.ts';
import type { GetState } from '../../../store/storeTypes.ts';
import { getRootListIdAround } from '../../rootList/rootListSelector.ts';

/** The drag source makes the moves, and lets go of the elements that leave the board. */
export const trashDropTarget: DropTargetConfig<{ currentBoardId: string; getState: GetState }> = {
  hoverType: DropHoverType.TRASH,

  canDrop(_props, monitor) {
    const { draggedElements = [], draggedElementIds = [] } = monitor.getItem();
    return !draggedElementIds.includes(DRAG_PREVIEW_ID) && !draggedElements.every(isElementInTrashSection);
  },

  drop({ currentBoardId, getState }, monitor) {
    const { draggedElementIds, element } = monitor.getItem();
    const boardId = getRootListIdAround(getState(), element) ?? currentBoardId;
    return {
      acceptedElementIds: draggedElementIds,
      location: buildTrashLocation({ currentBoardId: boardId, addedDate: getCurrentTime() }),
    };
  },
};
