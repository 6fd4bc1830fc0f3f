import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { dragEnd, dragStart } from '../../reducers/draggingActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { revertLastStep } from '../../utils/undoRedo/undoRedoActions.ts';
import { getUndoOperation } from '../../utils/undoRedo/undoRedoSelector.ts';
import { endUndoOperation } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import { EXTEND_OPERATION } from './dndConstants.ts';
import { clearDragAndDropStateSingleton, dragAndDropState } from './dragAndDropStateSingleton.ts';

type DragBeginning = { ids?: string[]; source?: ElementCreationSource; scaledGrabOffset: Point };

export const beginDrag =
  ({ scaledGrabOffset, ...drag }: DragBeginning): AppThunk =>
  (dispatch) => {
    dragAndDropState.scaledGrabOffset = scaledGrabOffset;
    dispatch(dragStart(drag));
  };

/** Opening a board or growing the canvas in the middle of a drag starts an operation, so that all is undone together. */
export const endDragOperation =
  ({ isCalledOff = false } = {}): AppThunk =>
  (dispatch, getState) => {
    const operation = getUndoOperation(getState());
    if (!operation) return;
    dispatch(endUndoOperation());
    // Nobody wants the room that was made for a drop which did not come.
    if (isCalledOff && operation.name === EXTEND_OPERATION) dispatch(revertLastStep(operation.transactionId));
  };

/**
 * `land` carries out the drop and answers the ids that landed. The drag ends even if it fails.
 * Without it, the drag was called off.
 */
export const finishDrag =
  (land?: () => string[]): AppThunk =>
  (dispatch) => {
    let droppedElementIds: string[] = [];
    try {
      droppedElementIds = (land && unlessRefused(land)) ?? [];
    } finally {
      clearDragAndDropStateSingleton();
      dispatch(dragEnd({ droppedElementIds }));
      dispatch(endDragOperation({ isCalledOff: !land }));
    }
  };
