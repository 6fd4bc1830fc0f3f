import { debounce } from 'es-toolkit/compat';
import type { Action, AppAction } from '#common/actions/actionTypes.ts';
import { BATCH_ACTION_TYPE, getBatchMembers, isBatchAction } from '#common/actions/batchActions.ts';
import type { Next } from './storeTypes.ts';

/** Has a reducer apply a batch as its members, one after another. */
export function enableReducerBatching<State, A extends Action>(
  reducer: (state: State | undefined, action: A) => State,
) {
  return function batchingReducer(state: State | undefined, action: Action): State {
    if (!isBatchAction(action) || action.payload.length === 0) return reducer(state, action as A);
    return getBatchMembers(action).reduce(batchingReducer, state as State);
  };
}

const batchReducers = new WeakSet<object>();

/** Says of a reducer that it takes a batch as a whole. */
export function markBatchReducer<Reducer extends object>(reducer: Reducer) {
  batchReducers.add(reducer);
  return reducer;
}

export const isBatchReducer = (reducer: object) => batchReducers.has(reducer);

type BulkingOptions = {
  bulkActionTypes?: readonly string[];
  /** Takes the place of `bulkActionTypes`. */
  isBulkableAction?: (action: AppAction) => boolean;
  /** Names the other actions that must not overtake the queue. */
  flushBefore?: (action: AppAction) => boolean;
  debounceWait?: number;
  debounceOptions?: { leading?: boolean; trailing?: boolean; maxWait?: number };
};

const createDefaultIsBulkableAction =
  ({ bulkActionTypes = [] }: BulkingOptions) =>
  (action: AppAction) =>
    bulkActionTypes.includes(action.type);

/** Holds bulkable actions back and passes a run of them on as one batch. Other actions overtake them. */
export const bulkingMiddleware =
  (options: BulkingOptions = {}) =>
  () =>
  (next: Next) => {
    const { isBulkableAction = createDefaultIsBulkableAction(options), debounceWait = 0, debounceOptions } = options;
    const queue: AppAction[] = [];
    const flush = debounce(
      () => next({ type: BATCH_ACTION_TYPE, payload: queue.splice(0) }),
      debounceWait,
      debounceOptions,
    );

    return (action: AppAction) => {
      if (options.flushBefore?.(action)) flush.flush();
      if (!isBulkableAction(action)) return next(action);

      queue.push(action);
      flush();
      return action;
    };
  };
