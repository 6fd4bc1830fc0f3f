import type { AppAction } from '#common/actions/actionTypes.ts';
import { isBatchAction } from '#common/actions/batchActions.ts';
import { COMMENTS_ADD, COMMENTS_DELETE, COMMENTS_UPDATE } from '#common/comments/commentConstants.ts';
import {
  ELEMENT_CHANGE_TYPES,
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
} from '#common/elements/elementConstants.ts';
import { ELEMENTS_RESET_SCORES } from '#common/elements/elementsConstants.ts';
import { getPermissionTokens } from '../utils/permissions/permissionsSelector.ts';
import type { AppMiddleware } from './storeTypes.ts';

const BOARD_CHANGE_TYPES = new Set([
  ...ELEMENT_CHANGE_TYPES,
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
  ELEMENTS_RESET_SCORES,
  COMMENTS_ADD,
  COMMENTS_UPDATE,
  COMMENTS_DELETE,
]);

/** A batch is sent as soon as one of its members is to be. */
function needsTokens(action: AppAction): boolean {
  if (isBatchAction(action)) return Boolean(action.sync) || action.payload.some(needsTokens);
  return Boolean(action.sync) && BOARD_CHANGE_TYPES.has(action.type);
}

/** Lets the service count the links through which the user holds a board. */
export const addTokensToActionMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) => {
    if (action.remote || !needsTokens(action)) return next(action);
    return next({ ...action, tokens: getPermissionTokens(getState()).toArray() });
  };
