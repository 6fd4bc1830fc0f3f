import { partition } from 'es-toolkit';
import type { Action } from '#common/actions/actionTypes.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE, type ElementUpdateType } from '#common/elements/elementConstants.ts';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { saveActiveEditor } from '../../components/documentEditor/store/activeEditorActions.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getDuplicateLoading } from '../../element/duplicate/elementDuplicateSelector.ts';
import { releaseElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { navigateToBoard } from '../../routing/navigationActions.ts';
import { LOCATION_CHANGE } from '../../routing/routingConstants.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { cancelCut } from '../../workspace/clipboard/clipboardActions.ts';
import { getHasPendingCut } from '../../workspace/clipboard/clipboardSelectors.ts';
import { getEditedElementIds } from '../socket/editedElementIds.ts';
import { planReplay } from './planReplay.ts';
import { getUndoOperation, getUndoRedoState } from './undoRedoSelector.ts';
import { finishUndoingOrRedoing, removeTransaction, startReplay } from './undoRedoStackActions.ts';
import { makesUndoStep } from './undoRedoUtils.ts';

/** A change on another board than the one in view would go unnoticed, or take the ground from under the user. */
const showBoard =
  (boardId: string | null | undefined): AppThunk =>
  (dispatch, getState) => {
    const elements = getElements(getState());
    const isShown = boardId === getCurrentBoardId(getState());
    if (boardId && !isShown && elements.has(boardId) && !isElementInTrash(elements, boardId))
      dispatch(navigateToBoard({ boardId }));
  };

/** The changes go as one batch: one redraw, and the service takes all of them or none. */
const dispatchReplay =
  (actions: Action[], isUndo: boolean, boardId: string | null | undefined): AppThunk =>
  (dispatch) => {
    const flags = { ...(isUndo ? { isUndo: true } : { isRedo: true }), timestamp: getCurrentTime() };
    const [navigations, changes] = partition(
      actions.map((action) => ({ ...action, ...flags })),
      ({ type }) => type === LOCATION_CHANGE,
    );
    dispatch(createBatchAction({ actions: changes, ...flags }));

    const arrival = navigations.at(-1);
    dispatch(arrival ?? showBoard(boardId));
  };

const releaseVanished =
  (ids: string[]): AppThunk =>
  (dispatch, getState) => {
    const elements = getElements(getState());
    dispatch(releaseElements(ids.filter((id) => !elements.has(id) || isElementInTrash(elements, id))));
  };

const replayStep =
  (isUndo: boolean): AppThunk =>
  (dispatch, getState) => {
    dispatch(saveActiveEditor());
    const state = getState();
    const undoRedo = getUndoRedoState(state);
    const transactionId = undoRedo.get(isUndo ? 'undoStack' : 'redoStack').last();
    if (!transactionId || getUndoOperation(state)) return;

    const recorded = undoRedo.get('transactions').get(transactionId)?.toArray() ?? [];
    const { actions, pairs } = planReplay(state, recorded, isUndo);
    const editedIds = actions.flatMap(getEditedElementIds);
    if (editedIds.length === 0) {
      // Others have undone or overtaken all of it. The user means the last change of theirs that still stands.
      dispatch(removeTransaction(transactionId));
      return dispatch(replayStep(isUndo));
    }
    // A copy that is deleted before the service has filled it would come back empty.
    if (editedIds.some((elementId) => getDuplicateLoading(state, { elementId }))) return;

    dispatch(startReplay(isUndo, transactionId, pairs));
    dispatch(dispatchReplay(actions, isUndo, pairs[0]?.boardId));
    dispatch(releaseVanished(editedIds));
    // Not before the views have drawn: an open editor takes over a changed text only while the flag stands.
    setTimeout(() => dispatch(finishUndoingOrRedoing()));
  };

/** Takes back the open operation's updates of one kind. Without any other change the operation leaves no step. */
export const withdrawUpdates =
  (updateType: ElementUpdateType): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const transactionId = getUndoOperation(state)?.transactionId;
    const recorded = transactionId ? getUndoRedoState(state).get('transactions').get(transactionId)?.toArray() : [];
    const [withdrawn, others] = partition(
      recorded ?? [],
      ({ redo }) => redo && isAction<ElementUpdateAction>(redo, ELEMENT_UPDATE) && redo.updateType === updateType,
    );
    if (!transactionId || withdrawn.length === 0) return;

    const { actions } = planReplay(state, withdrawn, true);
    if (actions.length > 0) dispatch(dispatchReplay(actions, true, getCurrentBoardId(state)));
    if (!others.some(({ redo }) => redo && makesUndoStep(redo))) dispatch(removeTransaction(transactionId));
  };

/** A cut is no step of its own until it is pasted, but it is the first thing to be taken back. */
export const undoAction = (): AppThunk => (dispatch, getState) =>
  void dispatch(getHasPendingCut(getState()) ? cancelCut() : replayStep(true));

export const redoAction = () => replayStep(false);
