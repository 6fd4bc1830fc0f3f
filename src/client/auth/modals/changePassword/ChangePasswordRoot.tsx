/*
 * Chooses the screen for a password reset link from the changePassword slice of the store.
 * ChangePasswordRoot reads the code from the URL and dispatches fetchPasswordResetCodeDetails,
 * whose outcome turns the loader into the form, the expiry notice or an error. Submitting the form
 * dispatches passwordChangeSubmitted, and its success brings up the confirmation. The expiry and
 * error screens lead back to the request for a new mail through useResetAgain.
 */
import { useLayoutEffect } from 'react';
import { GenericErrorModal } from '#client/components/error/GenericErrorModal.tsx';
import { FinalForm } from '#client/components/form/FinalForm.tsx';
import { PageLoader } from '#client/components/loaders/PageLoader.tsx';
import { FullScreenErrorModal } from '#client/components/modal/FullScreenErrorModal.tsx';
import { ModalActionsList } from '#client/components/modal/ModalActionsList.tsx';
import { getModalSlice } from '#client/components/modal/modalSelector.ts';
import { Link } from '#client/routing/Link.tsx';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useLocation } from '#client/routing/routerHooks.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';
import { asObject } from '#common/utils/immutableHelper.ts';
import { PASSWORD_FIELD } from '#common/validation/validationConstants.ts';
import { simpleLogout } from '../../authLogoutActions.ts';
import type { PasswordError } from '../../password/passwordError.ts';
import { AccountScreen } from '../AccountScreen.tsx';
import { PasswordRow, SubmitRow } from '../authFormParts.tsx';
import { passwordResetRestarted } from '../forgottenPassword/forgottenPasswordActions.ts';
import { fetchPasswordResetCodeDetails, passwordChangeSubmitted } from './changePasswordActions.ts';

/**
 * Kept outside the component, so that FinalForm gets the same array on every render.
 */
const FIELDS = [PASSWORD_FIELD];

/**
 * The form and the expiry notice use it as a plain link; the success screen may add an onClick
 * that logs the user out.
 */
const LoginLink = ({ onClick }: { onClick?: () => void }) => (
  <>
    Go back to the{' '}
    <Link to={ROUTE_PATHS.LOGIN} onClick={onClick}>
      Login screen
    </Link>
  </>
);

/**
 * onSubmit returns the promise of the dispatch. It resolves to an error for the password field or
 * to undefined, and this is how a refused password gets back to the form.
 */
function ChangePasswordFormModal() {
  const dispatch = useAppDispatch();
  return (
    <AccountScreen heading="Please choose a new password">
      <FinalForm<{ password: string }>
        className="auth-form"
        fields={FIELDS}
        onSubmit={(values) => dispatch(passwordChangeSubmitted(values))}
      >
        {(form) => (
          <>
            <PasswordRow field={PASSWORD_FIELD} label="Password" isNew autoFocus />
            <SubmitRow form={form} id="change-password-submit" label="Set new password" />
          </>
        )}
      </FinalForm>
      <p className="other-way-in">
        <LoginLink />
      </p>
    </AccountScreen>
  );
}

/**
 * Gives the text and func pair that both ModalActionsList and GenericErrorModal take as an action.
 */
function useResetAgain() {
  const dispatch = useAppDispatch();
  function func() {
    // The forgotten-password slice is cleared before the navigation. Otherwise an earlier "link
    // has been sent" or error would still be in the store and show up in place of the request
    // form.
    dispatch(passwordResetRestarted());
    dispatch(navigateToUrl(ROUTE_PATHS.FORGOTTEN_PASSWORD));
  }
  return { text: 'Reset your password again', func };
}

function ChangePasswordExpiredModal() {
  const resetAgain = useResetAgain();
  return (
    <FullScreenErrorModal>
      <h2>This code has expired.</h2>
      <p>You only have one hour to reset your password after you receive the reset password email.</p>
      <ModalActionsList className="as-buttons" actions={[resetAgain]} />
      <div className="section">
        <LoginLink />
      </div>
    </FullScreenErrorModal>
  );
}

/**
 * A reset link can also be opened by somebody who is logged in, so the login link depends on the
 * current user in the store.
 */
function ChangePasswordSuccessModal() {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  return (
    <AccountScreen heading="Password changed" icon="green-tick">
      <p>Your password has been changed.</p>
      <p>You can log in with the new password by following the link below.</p>
      <p className="other-way-in">
        {/* Whoever still holds a token is signed out: otherwise, they would be led past the form. */}
        <LoginLink onClick={isGuest ? undefined : () => dispatch(simpleLogout())} />
      </p>
    </AccountScreen>
  );
}

/** Where the link of a reset mail leads. */
export function ChangePasswordRoot() {
  const dispatch = useAppDispatch();
  // The code may be missing from the URL. The thunk deals with that and turns it into an error
  // screen.
  const { code } = useLocation().query;
  const screen = useAppSelector((state) => getModalSlice(state).get('changePassword'));
  const resetAgain = useResetAgain();

  // A layout effect runs before the browser paints, so the state of an earlier visit is reset to
  // loading before it can be seen. With code among the dependencies, a second link opened on the
  // mounted screen starts over as well.
  useLayoutEffect(() => {
    dispatch(fetchPasswordResetCodeDetails(code));
  }, [dispatch, code]);

  // Loading comes first because the slice starts with it. Expiry and errors come before the form,
  // so a submit that fails with either replaces the form by a full screen; the form is what
  // remains when no flag is set.
  if (screen.get('isLoading')) return <PageLoader />;
  if (screen.get('isExpired')) return <ChangePasswordExpiredModal />;
  if (screen.get('isError'))
    return <GenericErrorModal error={asObject<PasswordError>(screen.get('error'))} showActions retry={resetAgain} />;
  return screen.get('passwordUpdated') ? <ChangePasswordSuccessModal /> : <ChangePasswordFormModal />;
}
