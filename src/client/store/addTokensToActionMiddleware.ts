import type { AppAction } from '#common/actions/actionTypes.ts';
import { isBatchAction } from '#common/actions/batchActions.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import { getPermissionTokens } from '../utils/permissions/permissionsSelector.ts';
import { isElementEdit } from '../utils/socket/editedElementIds.ts';
import type { AppMiddleware } from './storeTypes.ts';

/** A batch is sent as soon as one of its members is to be. */
function needsTokens(action: AppAction): boolean {
  if (isBatchAction(action)) return Boolean(action.sync) || action.payload.some(needsTokens);
  return Boolean(action.sync) && (action.type === USER_NAVIGATE || isElementEdit(action));
}

/** Lets the service count the links through which the user holds a board. */
export const addTokensToActionMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) => {
    if (action.remote || !needsTokens(action)) return next(action);
    return next({ ...action, tokens: getPermissionTokens(getState()).toArray() });
  };
