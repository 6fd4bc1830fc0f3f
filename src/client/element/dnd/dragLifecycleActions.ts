import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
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

let announcing: ReturnType<typeof setTimeout> | undefined;

/** The store hears of a drag one task later: Firefox and Safari give it up when its source goes away in `dragstart`. */
export const beginDrag =
  ({ scaledGrabOffset, ...drag }: DragBeginning): AppThunk =>
  (dispatch) => {
    dragAndDropState.scaledGrabOffset = scaledGrabOffset;
    announcing = setTimeout(() => dispatch(dragStart(drag)));
  };

/** Ends the undo operation that a drag starts by opening a board or making room. One undo then takes it all back. */
export const endDragOperation =
  (landing: ElementLocation | undefined): AppThunk =>
  (dispatch, getState) => {
    dispatch(settleCanvasExtension(landing));
    if (getUndoOperation(getState())) dispatch(endUndoOperation());
  };

/** Selects what was dropped after a drag that has opened a board, whose own selection the next key is not meant for. */
const selectLanded =
  (ids: string[], { location }: ElementDropResult): AppThunk =>
  (dispatch, getState) => {
    const hasOpenedBoard = getUndoOperation(getState())?.name === MOVE_OPERATION;
    const isInSight = location && !isOutOfSight(getState(), location);
    if (hasOpenedBoard && isInSight && ids.length > 0) dispatch(selectOnlyElements({ ids }));
  };

/** Ends a drag, even if the drop fails. `land` carries out the drop and answers the ids that landed. */
export const finishDrag =
  (dropResult: ElementDropResult | null, land: (dropResult: ElementDropResult) => string[]): AppThunk =>
  (dispatch) => {
    clearTimeout(announcing);
    let droppedElementIds: string[] = [];
    try {
      droppedElementIds = (dropResult && unlessRefused(() => land(dropResult))) ?? [];
    } catch (error) {
      // The error is not thrown on: it would keep the drag library in the middle of the drag.
      manuallyReportError({ errorMessage: 'A drop has failed', error });
    }
    if (dropResult) dispatch(selectLanded(droppedElementIds, dropResult));
    clearDragAndDropStateSingleton();
    dispatch(dragEnd({ droppedElementIds }));
    dispatch(endDragOperation(dropResult?.location));
  };
