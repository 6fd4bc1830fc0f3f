import { noop } from 'es-toolkit';
import { CURRENT_USER_ROUTE } from '#common/api/usersApi.ts';
import { SESSION_REFUSED } from '../auth/authConstants.ts';
import { getWayBack } from '../auth/authLogoutActions.ts';
import { isOwnLogoutAction } from '../auth/authUtils.ts';
import { forgetSession } from '../auth/sessionCleanup.ts';
import { navigateToLogin, redirectToLogin } from '../routing/navigationActions.ts';
import { closeScreens, reopenScreens } from '../routing/openScreens.ts';
import { http } from '../utils/services/http/http.ts';
import type { AppMiddleware } from './storeTypes.ts';

export const userLogoutMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    // The socket does not say why it was turned away. A request does, and its 401 leads to the sign-in form.
    if (action.type === SESSION_REFUSED) http({ url: CURRENT_USER_ROUTE }).catch(noop);
    if (!isOwnLogoutAction(action)) return next(action);

    // Editors save themselves as the screens close. Those edits wait in the send buffer for the next sign-in.
    closeScreens();
    // The service has ended this device's session, so its token is of no more use.
    if (action.remote) forgetSession();
    const wayBack = getWayBack(getState());
    const result = next(action);
    dispatch(action.remote ? redirectToLogin(wayBack, { isSessionEnded: true }) : navigateToLogin());
    reopenScreens();
    return result;
  };
