/*
 * Runs the two requests of the change-password screen and reports their outcome as actions.
 * Opening the screen dispatches passwordChangeOpened and then an initialised, expired or failed
 * action. Submitting relies on the email and code that the initialised action put into the store,
 * so it has to come after a successful opening. Failures of both steps go through toFailureAction,
 * except for a refusal of the password itself, which is returned to the form.
 */
import { getModalSlice } from '#client/components/modal/modalSelector.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getResponseStatusCode, SERVICE_ERROR_PATH } from '#client/utils/errorUtil.ts';
import { CODE_EXPIRED_STATUS } from '#common/api/authApi.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import type { FieldError } from '#common/validation/validationTypes.ts';
import { type PasswordError, toPasswordError } from '../../password/passwordError.ts';
import { changePassword, getResetEmail } from '../../password/passwordService.ts';
import { setTypedEmail } from '../../typedEmail.ts';
import {
  PASSWORD_CHANGE_CODE_EXPIRED,
  PASSWORD_CHANGE_FAILED,
  PASSWORD_CHANGE_INITIALISED,
  PASSWORD_CHANGE_OPENED,
  PASSWORD_CHANGED,
} from './changePasswordConstants.ts';

/**
 * Used without asking the service, when the link carries no code.
 */
const CODE_NOT_FOUND: PasswordError = {
  message: 'A code must be provided',
  description: 'In order to reset a password a code must be provided with the reset link.',
  code: 'NO_RESET_CODE',
};

const CODE_INVALID: PasswordError = {
  message: 'The code provided is invalid',
  description:
    "There's something wrong with your reset code, please try following the link within your reset password email again.",
  code: 'INVALID_RESET_CODE',
};

const passwordChangeOpened = () => ({ type: PASSWORD_CHANGE_OPENED }) as const;
/**
 * Keeps the code next to the email, since the submit reads both from the store and not from the
 * URL.
 */
const passwordChangeInitialised = (email: string, code: string) =>
  ({ type: PASSWORD_CHANGE_INITIALISED, email, code }) as const;
const passwordChangeCodeExpired = () => ({ type: PASSWORD_CHANGE_CODE_EXPIRED }) as const;
const passwordChangeFailed = (error: PasswordError) => ({ type: PASSWORD_CHANGE_FAILED, error }) as const;
const passwordChanged = () => ({ type: PASSWORD_CHANGED }) as const;

/**
 * Derived from the creators, whose "as const" keeps each type literal, so the reducer's switch can
 * narrow the action. A new creator has to be added here.
 */
export type ChangePasswordAction = ReturnType<
  | typeof passwordChangeOpened
  | typeof passwordChangeInitialised
  | typeof passwordChangeCodeExpired
  | typeof passwordChangeFailed
  | typeof passwordChanged
>;

/**
 * The expiry status is tested first and has an action of its own. A 400 means something different
 * to each caller, who therefore passes the error for it: CODE_INVALID when the code is looked up,
 * a bare code '400' when the password is submitted. Other statuses, such as 500, go through
 * toPasswordError.
 */
function toFailureAction(error: unknown, badRequestError: PasswordError) {
  const status = getResponseStatusCode(error);
  if (status === CODE_EXPIRED_STATUS) return passwordChangeCodeExpired();
  return passwordChangeFailed(status === 400 ? badRequestError : toPasswordError(error));
}

/** Starts the screen afresh, so that a new link does not inherit the fate of an earlier one. */
export const fetchPasswordResetCodeDetails =
  (code: string | undefined): AppThunk<Promise<void>> =>
  async (dispatch) => {
    // Dispatched before anything is awaited, so the loading state is set within the caller's own
    // effect.
    dispatch(passwordChangeOpened());
    try {
      dispatch(
        code ? passwordChangeInitialised(await getResetEmail(code), code) : passwordChangeFailed(CODE_NOT_FOUND),
      );
    } catch (error) {
      dispatch(toFailureAction(error, CODE_INVALID));
    }
  };

/** Answers the form's errors when the service refuses the password itself. */
export const passwordChangeSubmitted =
  ({ password }: { password: string }): AppThunk<Promise<{ password: FieldError } | undefined>> =>
  async (dispatch, getState) => {
    // Email and code are read before the request, so the address remembered afterwards is the one
    // the password was changed for.
    const screen = getModalSlice(getState()).get('changePassword');
    const email = screen.get('email');
    try {
      await changePassword({ email, code: screen.get('code') ?? '', password });
      setTypedEmail(email);
      dispatch(passwordChanged());
    } catch (error) {
      // When the service's details name the password, no action is dispatched: the form stays
      // mounted and shows the error at its field. Any other failure goes to the store and takes
      // the form's place.
      const fieldError = propIn<FieldError>([...SERVICE_ERROR_PATH, 'details', 'password'], error);
      if (fieldError) return { password: fieldError };
      dispatch(toFailureAction(error, { code: '400' }));
    }
  };
