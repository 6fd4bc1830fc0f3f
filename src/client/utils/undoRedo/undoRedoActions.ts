import { compact, partition, uniq } from 'es-toolkit';
import type { Action } from '#common/actions/actionTypes.ts';
import { createBatchAction, flattenBatch } from '#common/actions/batchActions.ts';
import { getListKey, getPlacings } from '#common/elements/elementActionKinds.ts';
import { ELEMENT_CREATE } from '#common/elements/elementConstants.ts';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { revealUnseen, stayBesideElement } from '../../canvas/scroll/revealOnCanvas.ts';
import { partFromReturned } from '../../components/collision/settleShifts.ts';
import { saveActiveEditor } from '../../components/documentEditor/store/activeEditorActions.ts';
import { activePlainText } from '../../components/editableTitle/activePlainText.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getDuplicateLoading } from '../../element/duplicate/elementDuplicateSelector.ts';
import { bringInElements } from '../../element/elementWhereabouts.ts';
import { releaseElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { navigateToBoard } from '../../routing/navigationActions.ts';
import { LOCATION_CHANGE } from '../../routing/routingConstants.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { cancelCut } from '../../workspace/clipboard/clipboardActions.ts';
import { getClipboardLastTransactionId, getHasPendingCut } from '../../workspace/clipboard/clipboardSelectors.ts';
import { getEditedElementIds, isElementEdit } from '../socket/editedElementIds.ts';
import { isStepComing, whenStepsHaveCome } from './comingSteps.ts';
import { isInUse } from './ground.ts';
import { withoutForbidden } from './mayReplay.ts';
import { planReplay } from './planReplay.ts';
import { UndoNotice } from './undoRedoConstants.ts';
import { getEditsSinceStep, getRecordedPairs, getUndoOperation, getUndoRedoState } from './undoRedoSelector.ts';
import {
  finishUndoingOrRedoing,
  removeTransaction,
  showUndoNotice,
  startReplay,
  type UndoPair,
} from './undoRedoStackActions.ts';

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
  (actions: Action[], isUndo: boolean, transactionId: number, boardId: string | null | undefined): AppThunk =>
  (dispatch) => {
    const flags = { ...(isUndo ? { isUndo: true } : { isRedo: true }), transactionId, timestamp: getCurrentTime() };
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

const getReplayed = (pairs: readonly UndoPair[], isUndo: boolean) =>
  pairs.flatMap((pair) => pair[isUndo ? 'undo' : 'redo'] ?? []).flatMap(flattenBatch);

/** The elements that a step changes or puts something into. What it makes anew need not be there. */
function getNeededIds(pairs: readonly UndoPair[], isUndo: boolean) {
  const actions = getReplayed(pairs, isUndo);
  const createdIds = new Set(actions.filter(({ type }) => type === ELEMENT_CREATE).flatMap(getEditedElementIds));
  const parentIds = actions.flatMap(getPlacings).map(({ location }) => getBoardIdFromTrashId(location.parentId));
  const ids = [...actions.flatMap(getEditedElementIds), ...parentIds];
  return uniq(ids).filter((id) => !createdIds.has(id));
}

/** Why nothing of a step can be replayed. */
function findReason(state: RootState, ids: string[]) {
  if (!ids.some((id) => getElements(state).has(id))) return UndoNotice.GONE;
  return ids.some((id) => isInUse(state, id)) ? UndoNotice.IN_USE : UndoNotice.OVERTAKEN;
}

const replay =
  (isUndo: boolean, transactionId: number): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const recorded = getRecordedPairs(state, transactionId);
    const plan = planReplay(state, recorded, isUndo, getEditsSinceStep(state, transactionId));
    const { pairs, keptIds } = plan;
    if (!plan.actions.some(isElementEdit)) {
      dispatch(removeTransaction(transactionId));
      return dispatch(showUndoNotice(findReason(state, getReplayed(recorded, isUndo).flatMap(getEditedElementIds))));
    }
    const allowed = plan.actions.map((action) => withoutForbidden(state, action));
    const actions = compact(allowed).filter((action) => !getListKey(action) || isElementEdit(action));
    const editedIds = actions.flatMap(getEditedElementIds);
    if (allowed.includes(undefined) || editedIds.length === 0) {
      dispatch(removeTransaction(transactionId));
      return dispatch(showUndoNotice(UndoNotice.FORBIDDEN));
    }
    // A copy that is deleted before the service has filled it would come back empty.
    if (editedIds.some((elementId) => getDuplicateLoading(state, { elementId })))
      return dispatch(showUndoNotice(UndoNotice.UNFINISHED));

    dispatch(stayBesideElement(editedIds[0]));
    dispatch(revealUnseen(editedIds));
    dispatch(startReplay(isUndo, transactionId, pairs));
    dispatch(dispatchReplay(actions, isUndo, transactionId, pairs[0]?.boardId));
    dispatch(releaseVanished(editedIds));
    if (allowed.some((action, index) => action !== plan.actions[index])) dispatch(showUndoNotice(UndoNotice.FORBIDDEN));
    if (keptIds.length > 0) {
      dispatch(showUndoNotice(UndoNotice.OVERTAKEN));
      dispatch(partFromReturned(keptIds, editedIds));
    }
    // The flag stands until the views have drawn: an open editor takes over a changed text only with it.
    setTimeout(() => dispatch(finishUndoingOrRedoing()));
  };

let lastWithoutStep: { notice: UndoNotice; stepBefore?: number } | undefined;

/** For what is no step of this window, such as the use of a template. The next undo that would go back past it says so instead. */
export const noteDoneWithoutStep =
  (notice: UndoNotice): AppThunk =>
  (_dispatch, getState) => {
    lastWithoutStep = { notice, stepBefore: getUndoRedoState(getState()).get('undoStack').last() };
  };

/** Each press takes one step, the last that is left by then. Answers a promise when its elements had to be fetched. */
const replayStep =
  (isUndo: boolean): AppThunk<Promise<void> | undefined> =>
  (dispatch, getState) => {
    dispatch(saveActiveEditor());
    const state = getState();
    const transactionId = getUndoRedoState(state)
      .get(isUndo ? 'undoStack' : 'redoStack')
      .last();
    if (getUndoOperation(state)) return undefined;
    if (isUndo && lastWithoutStep && transactionId === lastWithoutStep.stepBefore) {
      dispatch(showUndoNotice(lastWithoutStep.notice));
      lastWithoutStep = undefined;
      return undefined;
    }
    if (!transactionId) return undefined;

    const pairs = getRecordedPairs(state, transactionId);
    const search = dispatch(
      bringInElements(
        getNeededIds(pairs, isUndo),
        pairs.map(({ boardId }) => boardId),
      ),
    );
    if (!search) return void dispatch(replay(isUndo, transactionId));
    return search.then((isFoundOut) => {
      if (isFoundOut) dispatch(replay(isUndo, transactionId));
      else dispatch(showUndoNotice(UndoNotice.OUT_OF_REACH));
    });
  };

let lastTurn: Promise<void> | undefined;

/** A press waits for its turn while the elements of another step are fetched, or what was pasted is still being read. */
const takeTurn =
  (isUndo: boolean): AppThunk =>
  (dispatch) => {
    const replayNext = () => dispatch(replayStep(isUndo));
    const replayLater = async () => {
      const [haveStepsCome] = await Promise.all([whenStepsHaveCome(), lastTurn]);
      if (haveStepsCome) await replayNext();
      else dispatch(showUndoNotice(UndoNotice.UNFINISHED));
    };
    const turn = lastTurn || isStepComing() ? replayLater() : replayNext();
    const end = turn?.finally(() => {
      if (lastTurn === end) lastTurn = undefined;
    });
    lastTurn = end;
  };

/** A cut is no step of its own until it is pasted, but it is taken back in its turn: after what was done since. */
export const undoAction = (): AppThunk => (dispatch, getState) => {
  if (activePlainText.meetUndo?.()) return;
  dispatch(saveActiveEditor());
  const state = getState();
  const lastStep = getUndoRedoState(state).get('undoStack').last() ?? 0;
  const isCutLast = getHasPendingCut(state) && lastStep <= getClipboardLastTransactionId(state) && !isStepComing();
  dispatch(isCutLast ? cancelCut() : takeTurn(true));
};

export const redoAction = () => takeTurn(false);
