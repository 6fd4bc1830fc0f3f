import { simpleLogout } from '../../../auth/authLogoutActions.ts';
import { navigateToLogin } from '../../../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { getCurrentUserEmail, getCurrentUserIsGuest } from '../../../user/currentUserSelector.ts';
import { AccountActions } from './errorContentParts.tsx';

/** Offers to try another account, and says which one was refused. */
export function AccessDeniedActions() {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const email = useAppSelector(getCurrentUserEmail);

  function switchUser() {
    dispatch(simpleLogout());
    dispatch(navigateToLogin());
  }

  return (
    <>
      <AccountActions forUser={{ text: 'Log in as someone else', func: switchUser }} />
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
