import { sendFeatureEvent } from '#client/analytics/analyticsGateway.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { getGestureTransactionId } from '#client/utils/undoRedo/undoRedoSelector.ts';
import { ElementMoveOperation } from '#common/elements/elementConstants.ts';
import { getTrashMoveAction } from '#common/elements/utils/elementTrashUtils.ts';
import { getConnectedElements } from '#common/lines/elementConnectionsUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { updateSelectedElements } from '../../actions/elementEditActions.ts';
import { moveElements } from '../../actions/elementMoveActions.ts';
import { getSelectedElementIds } from '../../selection/selectedElementsSelector.ts';
import { getElements } from '../../selectors/elementSelector.ts';

/** Collapses or opens the selected threads. Lines to a collapsing one go to the trash, if the user may change them. */
export const toggleCollapseSelectedCommentThreads =
  (collapsed: boolean): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const transactionId = getGestureTransactionId(state);
    if (collapsed) {
      const lines = getConnectedElements(getElements(state).values(), new Set(getSelectedElementIds(state)));
      const moves = lines.flatMap((line) => getTrashMoveAction(line) ?? []);
      if (canWrite(getCurrentBoardPermissions(state)))
        dispatch(moveElements({ moves, moveOperation: ElementMoveOperation.CONNECTION_TRASH, transactionId }));
      sendFeatureEvent('Collapsed comment thread', 'COLLAPSED_COMMENT_THREAD');
    }
    dispatch(updateSelectedElements({ changes: { collapsed }, transactionId }));
  };
