import { compact, uniq } from 'es-toolkit';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getHasPendingCut } from '../../workspace/clipboard/clipboardSelectors.ts';
import { getEditedElementIds } from '../socket/editedElementIds.ts';
import { followCopies } from './followCopies.ts';
import { getEditsSince } from './heardEdits.ts';
import type { UndoPair } from './undoRedoStackActions.ts';
import { getNewTransactionId } from './undoRedoTransactionManager.ts';

export const getUndoRedoState = (state: RootState) => state.get('undoRedo');

/** A cut that waits for its paste has no step of its own, but goes back all the same. */
export const selectCanUndo = (state: RootState) =>
  getHasPendingCut(state) || !getUndoRedoState(state).get('undoStack').isEmpty();
export const selectCanRedo = (state: RootState) => !getUndoRedoState(state).get('redoStack').isEmpty();
export const selectIsUndoing = (state: RootState) => getUndoRedoState(state).get('isUndoing');
export const selectIsRedoing = (state: RootState) => getUndoRedoState(state).get('isRedoing');
export const selectIsUndoingOrRedoing = (state: RootState) => selectIsUndoing(state) || selectIsRedoing(state);

export const selectUndoNotice = (state: RootState) => getUndoRedoState(state).get('notice');
export const selectUndoNoticeCount = (state: RootState) => getUndoRedoState(state).get('noticeCount');

export function getRecordedPairs(state: RootState, transactionId: number): UndoPair[] {
  const pairs = getUndoRedoState(state).get('transactions').get(transactionId)?.toArray() ?? [];
  return pairs.map((pair) => followCopies(getElements(state), pair));
}

/** What this window has heard of others since the step. */
export function getEditsSinceStep(state: RootState, transactionId: number) {
  const undoRedo = getUndoRedoState(state);
  return getEditsSince(undoRedo.get('heard'), transactionId, undoRedo.get('heardOrders').get(transactionId) ?? 0);
}

/** How many of the last steps a window must be able to take back at once. */
const KEPT_STEPS = 20;

/** What the last steps have changed, and the boards on which they were made. */
export function getRecentStepIds(state: RootState) {
  const steps = getUndoRedoState(state).get('undoStack').takeLast(KEPT_STEPS).toArray();
  const pairs = steps.flatMap((transactionId) => getRecordedPairs(state, transactionId));
  return uniq(compact(pairs.flatMap(({ undo, boardId }) => [boardId, ...getEditedElementIds(undo)])));
}

/** The open operation, or null. */
export const getUndoOperation = (state: RootState) => getUndoRedoState(state).get('operation');

/** The id for a gesture that starts now: the open operation's, else a new one. */
export const getGestureTransactionId = (state: RootState) =>
  getUndoOperation(state)?.transactionId ?? getNewTransactionId();
