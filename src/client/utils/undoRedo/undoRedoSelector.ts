import type { RootState } from '../../store/storeTypes.ts';
import { getNewTransactionId } from './undoRedoTransactionManager.ts';

export const getUndoRedoState = (state: RootState) => state.get('undoRedo');

export const selectCanUndo = (state: RootState) => !getUndoRedoState(state).get('undoStack').isEmpty();
export const selectCanRedo = (state: RootState) => !getUndoRedoState(state).get('redoStack').isEmpty();
export const selectIsUndoing = (state: RootState) => getUndoRedoState(state).get('isUndoing');
export const selectIsRedoing = (state: RootState) => getUndoRedoState(state).get('isRedoing');
export const selectIsUndoingOrRedoing = (state: RootState) => selectIsUndoing(state) || selectIsRedoing(state);

/** The open operation, or null. */
export const getUndoOperation = (state: RootState) => getUndoRedoState(state).get('operation');

/** The id for a gesture that starts now: the open operation's, else a new one. */
export const getGestureTransactionId = (state: RootState) =>
  getUndoOperation(state)?.transactionId ?? getNewTransactionId();
