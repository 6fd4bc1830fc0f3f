/*
 * Lets somebody ask for a password reset mail and shows how the request went.
 * ForgottenPasswordModal picks one of three screens from the forgottenPassword slice: an error,
 * the confirmation or the form. The form dispatches passwordResetRequestSubmitted, whose result
 * changes the slice and thereby the screen. Restarting from the confirmation or the error clears
 * the slice, which brings the form back.
 */
import { useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { OutboxHint } from '#client/components/emailVerification/OutboxHint.tsx';
import { GenericErrorModal } from '#client/components/error/GenericErrorModal.tsx';
import { FinalForm } from '#client/components/form/FinalForm.tsx';
import { getModalSlice } from '#client/components/modal/modalSelector.ts';
import { Link } from '#client/routing/Link.tsx';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useLocation } from '#client/routing/routerHooks.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';
import { asObject } from '#common/utils/immutableHelper.ts';
import { EMAIL_FIELD } from '#common/validation/validationConstants.ts';
import type { PasswordError } from '../../password/passwordError.ts';
import { getTypedEmail } from '../../typedEmail.ts';
import { AccountScreen } from '../AccountScreen.tsx';
import { EmailRow, SubmitRow, selectShouldFocusFirstField } from '../authFormParts.tsx';
import { passwordResetRequestSubmitted, passwordResetRestarted } from './forgottenPasswordActions.ts';

const FIELDS = [EMAIL_FIELD];
/**
 * Shared by the confirmation's button and the error's retry, since both run the same restart.
 */
const RESTART_LABEL = 'Send another link';

/**
 * Guests go back to the login, users who are logged in to their workspace. The current query
 * string is appended to either path, so its parameters are not lost on the way: with a search of
 * "?a=1" the target is the login path followed by "?a=1".
 */
function BackLink() {
  const { search } = useLocation();
  return useAppSelector(getCurrentUserIsGuest) ? (
    <p className="other-way-in">
      Go back to the <Link to={ROUTE_PATHS.LOGIN + search}>Log in screen</Link>
    </p>
  ) : (
    <p className="other-way-in">
      Go back to <Link to={ROUTE_PATHS.ROOT + search}>your workspace</Link>
    </p>
  );
}

function RequestModal() {
  const dispatch = useAppDispatch();
  const shouldFocus = useAppSelector(selectShouldFocusFirstField);
  // The function itself is passed, so the remembered address is read once, on mount. EmailRow
  // updates that address with every input, but the initial value given to the form stays the same
  // while the user types.
  const [email] = useState(getTypedEmail);

  return (
    <AccountScreen heading="Forgot your password?">
      <p>Enter your email address and we'll send you a link to choose a new one.</p>
      <FinalForm<{ email: string }>
        className="auth-form"
        fields={FIELDS}
        initialValues={{ email }}
        onSubmit={(values) => dispatch(passwordResetRequestSubmitted(values))}
      >
        {(form) => (
          <>
            <EmailRow autoFocus={shouldFocus} />
            <SubmitRow form={form} id="forgotten-password-submit" label="Send reset link" />
          </>
        )}
      </FinalForm>
      <BackLink />
    </AccountScreen>
  );
}

/**
 * Shows the address that was stored with the successful request, not the one last typed.
 */
const SuccessModal = ({ email, onRestart }: { email: string; onRestart: () => void }) => (
  <AccountScreen heading="Reset link has been sent" icon="green-tick">
    <p>
      An email with your reset password link has been sent to <b>{email}</b>. The link will expire in one hour.
    </p>
    <OutboxHint />
    <StyledButton className="full-width" onClick={onRestart}>
      {RESTART_LABEL}
    </StyledButton>
    <BackLink />
  </AccountScreen>
);

/**
 * A restart mounts RequestModal anew, so its email is read again from getTypedEmail and the user
 * need not start from an empty field.
 */
export function ForgottenPasswordModal() {
  const dispatch = useAppDispatch();
  const request = useAppSelector((state) => getModalSlice(state).get('forgottenPassword'));
  const restart = () => dispatch(passwordResetRestarted());

  // The outcome lives in the store and not in this component, so leaving the screen does not by
  // itself clear it. The error is tested before resetSent and would win if both were set.
  if (request.get('isError')) {
    const error = asObject<PasswordError>(request.get('error'));
    return <GenericErrorModal error={error} showActions retry={{ text: RESTART_LABEL, func: restart }} />;
  }
  if (request.get('resetSent')) return <SuccessModal email={request.get('resetEmail')} onRestart={restart} />;
  return <RequestModal />;
}
