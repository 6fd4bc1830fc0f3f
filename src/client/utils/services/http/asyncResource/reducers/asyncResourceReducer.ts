/*
 * Holds the fetch states of all resource kinds. An asynchronous resource action first runs through
 * the default transitions of its own kind, then the custom reducers see the result, along with all
 * other actions. Login and registration are handled before that and skip both steps.
 */
import { LOGIN_SUBMIT, REGISTER_SUCCESS } from '#client/auth/authConstants.ts';
import type { Action } from '#common/actions/actionTypes.ts';
import { AsyncResourceType } from '../asyncResourceConstants.ts';
import type { AsyncResourceEntities, AsyncResourcesState } from '../asyncResourceTypes.ts';
import { defaultAsyncResourceTypeReducer, isAsyncResourceAction } from './asyncResourceEntityReducer.ts';
import { boardsAsyncResourceReducer } from './boardsAsyncResourceReducer.ts';
import { elementsAsyncResourceReducer } from './elementsAsyncResourceReducer.ts';
import { trashAsyncResourceReducer } from './trashAsyncResourceReducer.ts';

type KindReducer = (entities: AsyncResourceEntities, action: Action) => AsyncResourceEntities;

/** Reducers that see every action, after the default transitions, but name only those that they handle. */
const customReducers = [
  [AsyncResourceType.boards, boardsAsyncResourceReducer],
  [AsyncResourceType.elements, elementsAsyncResourceReducer],
  [AsyncResourceType.trash, trashAsyncResourceReducer],
] as [AsyncResourceType, KindReducer][];

/**
 * Returning the same state for unchanged entities spares the store a needless change. A kind still
 * absent gets its empty map here on the first pass.
 */
const withKind = (state: AsyncResourcesState, kind: AsyncResourceType, entities: AsyncResourceEntities) =>
  entities === state[kind] ? state : { ...state, [kind]: entities };

export function asyncResourceReducer(state: AsyncResourcesState = {}, action: Action): AsyncResourcesState {
  // Nothing fetched before a login counts afterwards.
  if (action.type === LOGIN_SUBMIT) return {};
  // A guest is told less of other people than an account.
  if (action.type === REGISTER_SUCCESS) return withKind(state, AsyncResourceType.users, {});

  let next = state;
  if (isAsyncResourceAction(action)) {
    next = withKind(next, action.resource, defaultAsyncResourceTypeReducer(next[action.resource] ?? {}, action));
  }
  // The order matters: for a fetched board the default step sets the status, and the boards
  // reducer then adds its `meta` to that entity.
  for (const [kind, reducer] of customReducers) next = withKind(next, kind, reducer(next[kind] ?? {}, action));
  return next;
}
