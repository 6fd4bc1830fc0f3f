import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { settleCanvasExtension } from '../../canvas/dnd/extendCanvas.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { dragEnd, dragStart } from '../../utils/dnd/draggingActions.ts';
import { getUndoOperation } from '../../utils/undoRedo/undoRedoSelector.ts';
import { endUndoOperation } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import { selectOnlyElements } from '../selection/selectionActions.ts';
import { MOVE_OPERATION } from './dndConstants.ts';
import type { ElementDropResult } from './dndTypes.ts';
import { clearDragAndDropStateSingleton, dragAndDropState } from './dragAndDropStateSingleton.ts';
import { isOutOfSight } from './elementDropActions.ts';

type DragBeginning = { ids?: string[]; source?: ElementCreationSource; scaledGrabOffset: Point };

export const beginDrag =
  ({ scaledGrabOffset, ...drag }: DragBeginning): AppThunk =>
  (dispatch) => {
    dragAndDropState.scaledGrabOffset = scaledGrabOffset;
    dispatch(dragStart(drag));
  };

/** Opening a board, or making room on a canvas, starts an operation in the middle of a drag. One undo takes it back. */
export const endDragOperation =
  ({ hasLanded }: { hasLanded: boolean }): AppThunk =>
  (dispatch, getState) => {
    dispatch(settleCanvasExtension({ isUsed: hasLanded }));
    if (getUndoOperation(getState())) dispatch(endUndoOperation());
  };

/** A drag that has opened a board came with the selection of another one. The next key is meant for what was dropped. */
const selectLanded =
  (ids: string[], { location }: ElementDropResult): AppThunk =>
  (dispatch, getState) => {
    const hasOpenedBoard = getUndoOperation(getState())?.name === MOVE_OPERATION;
    const isInSight = location && !isOutOfSight(getState(), location);
    if (hasOpenedBoard && isInSight && ids.length > 0) dispatch(selectOnlyElements({ ids }));
  };

/** `land` carries out the drop and answers the ids that landed. The drag ends even if it fails. */
export const finishDrag =
  (dropResult: ElementDropResult | null, land: (dropResult: ElementDropResult) => string[]): AppThunk =>
  (dispatch) => {
    let droppedElementIds: string[] = [];
    try {
      droppedElementIds = (dropResult && unlessRefused(() => land(dropResult))) ?? [];
    } catch (error) {
      // Thrown on, it would keep the drag library in the middle of the drag.
      manuallyReportError({ errorMessage: 'A drop has failed', error });
    }
    if (dropResult) dispatch(selectLanded(droppedElementIds, dropResult));
    clearDragAndDropStateSingleton();
    dispatch(dragEnd({ droppedElementIds }));
    dispatch(endDragOperation({ hasLanded: isLocationOnCanvas(dropResult?.location) }));
  };
