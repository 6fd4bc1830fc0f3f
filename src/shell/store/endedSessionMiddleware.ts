import { SESSION_REFUSED } from '#client/auth/authConstants.ts';
import { isOwnLogoutAction } from '#client/auth/authUtils.ts';
import type { AppMiddleware } from '#client/store/storeTypes.ts';

/**
 * Leaves a sign-out by the service to the window, which hands over the text being typed before it signs out.
 * Had the shell forgotten its user by then, that text would have no owner to wait for in the send buffer.
 */
export const endedSessionMiddleware: AppMiddleware = () => (next) => (action) =>
  next(action.remote && isOwnLogoutAction(action) ? { type: SESSION_REFUSED } : action);
