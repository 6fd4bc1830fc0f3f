import { getWayBack, logout } from '#client/auth/authLogoutActions.ts';
import { redirectToLogin } from '#client/routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getCurrentUserEmail, getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';
import { ErrorActions } from './errorContentParts.tsx';

/** The other account may have the right, so signing in leads back here. */
const logInAndReturn = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const wayBack = getWayBack(getState());
  if (!getCurrentUserIsGuest(getState())) await dispatch(logout());
  if (getCurrentUserIsGuest(getState())) dispatch(redirectToLogin(wayBack));
};

/** Offers to try another account, and says which one was refused. */
export function AccessDeniedActions() {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const email = useAppSelector(getCurrentUserEmail);
  const text = isGuest ? 'Log in' : 'Log in as someone else';

  return (
    <>
      <ErrorActions actions={[{ text, func: () => dispatch(logInAndReturn()) }]} />
      {!isGuest && (
        <p className="details secondary">
          You're currently logged in as:
          <br />
          <b>{email}</b>
        </p>
      )}
    </>
  );
}
