import type { Action } from '#common/actions/actionTypes.ts';
import { wrappedRootReducer } from '../reducers/index.ts';
import type { RootState } from '../store/storeTypes.ts';

/** The state that the actions make of the given one. No middleware runs. */
export const applyActions = <Actions extends Action[]>(state: RootState, ...actions: Actions) =>
  actions.reduce(wrappedRootReducer, state);

/** The state of a fresh store after the actions. No middleware runs. */
export const stateAfter = <Actions extends Action[]>(...actions: Actions) =>
  applyActions(wrappedRootReducer(undefined, { type: 'INIT' }), ...actions);
