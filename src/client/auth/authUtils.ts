import type { Action } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { getDeviceId } from '../device/deviceService.ts';
import type { LOGIN_SUCCESS, REGISTER_SUCCESS } from './authConstants.ts';

export type SignInSuccessAction = { type: typeof LOGIN_SUCCESS | typeof REGISTER_SUCCESS };

/** `force` marks the reset that comes before a reload: the store starts anew, the user stays signed in. */
export type LogoutAction = { type: typeof LOGOUT; force?: boolean };

/** Whether the action signs out this device, and not another one of the same user. */
export function isOwnLogoutAction(action: Action): boolean {
  if (!isAction<LogoutAction>(action, LOGOUT)) return false;

  // The shell does not know the window's device id, so it trusts a sign-out that the window hands over.
  if (!action.remote && (action.force || action.clientProcess)) return true;
  return !!action.deviceId && action.deviceId === getDeviceId();
}
