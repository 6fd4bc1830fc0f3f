/*
 * Makes the two route views that finish a sign-in from the address, differing only in the success
 * action they dispatch.
 */
import { LOGIN_SUCCESS, REGISTER_SUCCESS } from './authConstants.ts';
import { createAuthTokenSuccessRedirect } from './createAuthTokenSuccessRedirect.ts';

export const LoginSuccessRedirect = createAuthTokenSuccessRedirect(LOGIN_SUCCESS);
export const RegisterSuccessRedirect = createAuthTokenSuccessRedirect(REGISTER_SUCCESS);
