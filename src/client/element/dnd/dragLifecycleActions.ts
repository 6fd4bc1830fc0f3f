import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { dragEnd, dragStart } from '../../reducers/draggingActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getUndoOperation } from '../../utils/undoRedo/undoRedoSelector.ts';
import { endUndoOperation } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import { clearDragAndDropStateSingleton, dragAndDropState } from './dragAndDropStateSingleton.ts';

type DragBeginning = { ids?: string[]; source?: ElementCreationSource; scaledGrabOffset: Point };

export const beginDrag =
  ({ scaledGrabOffset, ...drag }: DragBeginning): AppThunk =>
  (dispatch) => {
    dragAndDropState.scaledGrabOffset = scaledGrabOffset;
    dispatch(dragStart(drag));
  };

/** `land` carries out the drop and answers the ids that landed. The drag ends even if it fails. */
export const finishDrag =
  (land: () => string[]): AppThunk =>
  (dispatch, getState) => {
    let droppedElementIds: string[] = [];
    try {
      droppedElementIds = unlessRefused(land) ?? [];
    } finally {
      clearDragAndDropStateSingleton();
      dispatch(dragEnd({ droppedElementIds }));
      // Opening a board or moving the origin in the middle of a drag starts an operation, so that both are undone together.
      if (getUndoOperation(getState())) dispatch(endUndoOperation());
    }
  };
