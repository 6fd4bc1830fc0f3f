import type { ActionFlags } from '#common/actions/actionTypes.ts';
import {
  END_OPERATION,
  REDO_START,
  START_OPERATION,
  UNDO_NOTICE_SHOW,
  UNDO_REDO_FINISH,
  UNDO_REDO_REMOVE_TRANSACTION,
  UNDO_START,
} from './undoRedoConstants.ts';
import { getNewTransactionId } from './undoRedoTransactionManager.ts';

export type UndoPair = NonNullable<ActionFlags['undoRedoAction']>;

/** Until the operation is ended, every action without a transaction id of its own belongs to one step. */
export const startUndoOperation = (name: string, transactionId = getNewTransactionId()) =>
  ({ type: START_OPERATION, name, transactionId }) as const;

export const endUndoOperation = () => ({ type: END_OPERATION }) as const;

/** Moves a step to the other stack, with the pairs that are to take it back from there. */
export const startReplay = (isUndo: boolean, transactionId: number, pairs: UndoPair[]) =>
  ({ type: isUndo ? UNDO_START : REDO_START, transactionId, pairs }) as const;

export const finishUndoingOrRedoing = () => ({ type: UNDO_REDO_FINISH }) as const;

export const removeTransaction = (transactionId: number) =>
  ({ type: UNDO_REDO_REMOVE_TRANSACTION, transactionId }) as const;

/** Shows why an undo or redo has not done all, or what else is said in passing. Null takes the last notice away. */
export const showUndoNotice = (notice: string | null) => ({ type: UNDO_NOTICE_SHOW, notice }) as const;

export type UndoRedoStackAction = ReturnType<
  | typeof showUndoNotice
  | typeof startUndoOperation
  | typeof endUndoOperation
  | typeof startReplay
  | typeof finishUndoingOrRedoing
  | typeof removeTransaction
>;
