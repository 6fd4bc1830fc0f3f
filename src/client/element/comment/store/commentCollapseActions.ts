import { sendFeatureEvent } from '#client/analytics/analyticsGateway.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getGestureTransactionId } from '#client/utils/undoRedo/undoRedoSelector.ts';
import { ElementMoveOperation } from '#common/elements/elementConstants.ts';
import { getTrashMoveAction } from '#common/elements/utils/elementTrashUtils.ts';
import { getConnectedElements } from '#common/lines/elementConnectionsUtils.ts';
import { updateSelectedElements } from '../../actions/elementEditActions.ts';
import { moveElements } from '../../actions/elementMoveActions.ts';
import { getSelectedElementIds } from '../../selection/selectedElementsSelector.ts';
import { getElements } from '../../selectors/elementSelector.ts';

/** Collapses or opens the selected threads. No line ends at a pin, so those of a collapsing thread go to the trash. */
export const toggleCollapseSelectedCommentThreads =
  (collapsed: boolean): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const transactionId = getGestureTransactionId(state);
    if (collapsed) {
      const lines = getConnectedElements(getElements(state).values(), new Set(getSelectedElementIds(state)));
      const moves = lines.flatMap((line) => getTrashMoveAction(line) ?? []);
      dispatch(moveElements({ moves, moveOperation: ElementMoveOperation.CONNECTION_TRASH, transactionId }));
      sendFeatureEvent('Collapsed comment thread', 'COLLAPSED_COMMENT_THREAD');
    }
    dispatch(updateSelectedElements({ changes: { collapsed }, transactionId }));
  };
