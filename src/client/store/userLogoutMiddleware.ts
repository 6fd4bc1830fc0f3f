import { isOwnLogoutAction } from '../auth/authUtils.ts';
import { forgetSession } from '../auth/sessionCleanup.ts';
import { navigateToLogin } from '../routing/navigationActions.ts';
import type { AppMiddleware } from './storeTypes.ts';

export const userLogoutMiddleware: AppMiddleware =
  ({ dispatch }) =>
  (next) =>
  (action) => {
    if (!isOwnLogoutAction(action)) return next(action);

    // The service has ended this device's session, so its token is of no more use.
    if (action.remote) forgetSession();
    const result = next(action);
    dispatch(navigateToLogin());
    return result;
  };
