import { AUTH_STATE_STORAGE_KEY } from '#common/api/authApi.ts';
import { withSessionStorage } from '../../device/deviceSessionService.ts';

export function createSignInState() {
  const state = crypto.getRandomValues(new Uint32Array(4)).join('-');
  withSessionStorage((storage) => storage.setItem(AUTH_STATE_STORAGE_KEY, state));
  return state;
}

/** The state of the sign-in that this tab has begun. */
export const getSignInState = () => withSessionStorage((storage) => storage.getItem(AUTH_STATE_STORAGE_KEY));

export const forgetSignInState = () => withSessionStorage((storage) => storage.removeItem(AUTH_STATE_STORAGE_KEY));
