import type { Action } from '#common/actions/actionTypes.ts';
import { LOGIN_SUCCESS, REGISTER_SUCCESS } from '../auth/authConstants.ts';
import { isOwnLogoutAction } from '../auth/authUtils.ts';

/** After such an action, what is stored on this device is the former user's. */
export const isUserChange = (action: Action) =>
  isOwnLogoutAction(action) || action.type === LOGIN_SUCCESS || action.type === REGISTER_SUCCESS;
