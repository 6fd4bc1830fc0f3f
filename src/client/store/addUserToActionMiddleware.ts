import type { AppAction } from '#common/actions/actionTypes.ts';
import { type BatchAction, isBatchAction } from '#common/actions/batchActions.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import type { AppMiddleware } from './storeTypes.ts';

function addUserToAction(action: AppAction, userId: string): AppAction | BatchAction {
  const user = { _id: userId };
  if (!isBatchAction(action)) return { ...action, user };
  return { ...action, user, payload: action.payload.map((member) => addUserToAction(member, userId)) };
}

export const addUserToActionMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) =>
    next(action.user || action.remote ? action : addUserToAction(action, getCurrentUserId(getState())));
