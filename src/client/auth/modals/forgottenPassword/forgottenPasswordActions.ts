/*
 * Asks the service for a reset mail and turns either outcome into one action for the
 * forgotten-password reducer.
 */
import type { AppThunk } from '#client/store/storeTypes.ts';
import { toPasswordError } from '../../password/passwordError.ts';
import { reset } from '../../password/passwordService.ts';
import {
  PASSWORD_RESET_REQUEST_FAILED,
  PASSWORD_RESET_REQUESTED,
  PASSWORD_RESET_RESTARTED,
} from './forgottenPasswordConstants.ts';

const passwordResetRequested = (email: string) => ({ type: PASSWORD_RESET_REQUESTED, email }) as const;

/**
 * Converts the raw error here, so that the store holds a PasswordError that the error screen can
 * show.
 */
const passwordResetRequestFailed = (error: unknown) =>
  ({ type: PASSWORD_RESET_REQUEST_FAILED, error: toPasswordError(error) }) as const;

export const passwordResetRestarted = () => ({ type: PASSWORD_RESET_RESTARTED }) as const;

export type ForgottenPasswordAction = ReturnType<
  typeof passwordResetRequested | typeof passwordResetRequestFailed | typeof passwordResetRestarted
>;

export const passwordResetRequestSubmitted =
  ({ email }: { email: string }): AppThunk<Promise<void>> =>
  async (dispatch) => {
    // Both handlers sit in one "then", so a rejected request becomes a failed action and the thunk
    // still resolves. The form therefore gets no error from its submit; the screen changes through
    // the store instead.
    dispatch(await reset(email).then(() => passwordResetRequested(email), passwordResetRequestFailed));
  };
