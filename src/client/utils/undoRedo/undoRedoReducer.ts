import { Map as ImMap, List, type MapOf } from 'immutable';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { followPushes } from './followPushes.ts';
import { getHeardOrder, type HeardEdits, hear } from './heardEdits.ts';
import {
  END_OPERATION,
  REDO_START,
  START_OPERATION,
  UNDO_NOTICE_SHOW,
  UNDO_REDO_FINISH,
  UNDO_REDO_REMOVE_TRANSACTION,
  UNDO_STACK_LIMIT,
  UNDO_STACK_SLICE_SIZE,
  UNDO_START,
  UndoNotice,
} from './undoRedoConstants.ts';
import type { UndoPair, UndoRedoStackAction } from './undoRedoStackActions.ts';
import { makesUndoStep } from './undoRedoUtils.ts';

type UndoRedoFields = {
  /** The pairs of each transaction, in the order in which their actions were reduced. */
  transactions: ImMap<number, List<UndoPair>>;
  /** Transaction ids; the next to be undone or redone is the last. */
  undoStack: List<number>;
  redoStack: List<number>;
  heard: HeardEdits;
  /** How much had been heard when a transaction was last made or replayed. */
  heardOrders: ImMap<number, number>;
  operation: { name: string; transactionId: number } | null;
  isUndoing: boolean;
  isRedoing: boolean;
  notice: string | null;
  /** Tells a notice from the same one before it. */
  noticeCount: number;
};

type UndoRedoState = MapOf<UndoRedoFields>;

const initialState = ImMap<UndoRedoFields>({
  transactions: ImMap(),
  undoStack: List(),
  redoStack: List(),
  heard: List(),
  heardOrders: ImMap(),
  operation: null,
  isUndoing: false,
  isRedoing: false,
  notice: null,
  noticeCount: 0,
});

/** What has kept a step from being replayed yet is over when it is. */
const MAY_PASS: string[] = [UndoNotice.UNFINISHED, UndoNotice.TEMPLATE, UndoNotice.OUT_OF_REACH];

/** A text that is being written has shifted its neighbours already, and becomes a step when it is saved. */
const OPEN_TRANSACTIONS = 20;

/** A new step ends the way forward, and what is kept for older transactions that never became a step goes with it. */
function pushStep(state: UndoRedoState, transactionId: number) {
  const steps = state.get('undoStack').push(transactionId);
  const undoStack = steps.size > UNDO_STACK_LIMIT ? steps.takeLast(UNDO_STACK_SLICE_SIZE) : steps;
  const keptIds = new Set([...undoStack, state.get('operation')?.transactionId]);
  const isKept = (_value: unknown, id: number) => keptIds.has(id) || id > transactionId - OPEN_TRANSACTIONS;
  return state
    .set('undoStack', undoStack)
    .set('redoStack', List())
    .update('transactions', (transactions) => transactions.filter(isKept))
    .update('heardOrders', (orders) => orders.filter(isKept));
}

const markHeard = (state: UndoRedoState, transactionId: number) =>
  state.update('heardOrders', (orders) => orders.set(transactionId, getHeardOrder(state.get('heard'))));

function record(state: UndoRedoState, action: AppAction) {
  const { transactionId, undoRedoAction } = action;
  if (!transactionId || !undoRedoAction || action.remote) return state;
  // The late part of a gesture that has been undone meanwhile is not recorded.
  if (state.get('redoStack').includes(transactionId)) return state;

  const recorded = state.update('transactions', (transactions) =>
    transactions.update(transactionId, (pairs = List()) => pairs.push(undoRedoAction)),
  );
  const marked = markHeard(recorded, transactionId);
  const steps = state.get('undoStack');
  // The last step is compared first: a large batch asks for each of its members, and the first has put its step there.
  const isNewStep = makesUndoStep(action) && steps.last() !== transactionId && !steps.includes(transactionId);
  return isNewStep ? pushStep(marked, transactionId) : marked;
}

const removeStep = (state: UndoRedoState, transactionId: number) =>
  state
    .update('undoStack', (ids) => ids.filter((id) => id !== transactionId))
    .update('redoStack', (ids) => ids.filter((id) => id !== transactionId))
    .update('transactions', (transactions) => transactions.delete(transactionId))
    .update('heardOrders', (orders) => orders.delete(transactionId));

export function undoRedoReducer(state = initialState, action: UndoRedoStackAction): UndoRedoState {
  switch (action.type) {
    case START_OPERATION:
      // A drag through several boards is one step.
      return state.update('operation', (open) => open ?? { name: action.name, transactionId: action.transactionId });
    case END_OPERATION:
      return state.set('operation', null);
    case UNDO_START:
    case REDO_START: {
      const isUndo = action.type === UNDO_START;
      return markHeard(removeStep(state, action.transactionId), action.transactionId)
        .update(isUndo ? 'redoStack' : 'undoStack', (ids) => ids.push(action.transactionId))
        .update('transactions', (transactions) => transactions.set(action.transactionId, List(action.pairs)))
        .set('isUndoing', isUndo)
        .set('isRedoing', !isUndo)
        .update('notice', (notice) => (notice && MAY_PASS.includes(notice) ? null : notice));
    }
    case UNDO_NOTICE_SHOW:
      return state.set('notice', action.notice).update('noticeCount', (count) => count + 1);
    case UNDO_REDO_FINISH:
      return state.set('isUndoing', false).set('isRedoing', false);
    case UNDO_REDO_REMOVE_TRANSACTION:
      return removeStep(state, action.transactionId);
    default:
      return record(
        state
          .update('transactions', (transactions) => followPushes(transactions, action, state.get('redoStack')))
          .update('heard', (heard) => hear(heard, action)),
        action,
      );
  }
}
