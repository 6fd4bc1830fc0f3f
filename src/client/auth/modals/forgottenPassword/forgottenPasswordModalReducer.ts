/*
 * Records the outcome of a request for a reset mail: sent, with the address, or failed, with the
 * error. With neither flag set, the request form is shown.
 */
import { Map as ImMap, type MapOf } from 'immutable';
import type { PasswordError } from '../../password/passwordError.ts';
import type { ForgottenPasswordAction } from './forgottenPasswordActions.ts';
import {
  PASSWORD_RESET_REQUEST_FAILED,
  PASSWORD_RESET_REQUESTED,
  PASSWORD_RESET_RESTARTED,
} from './forgottenPasswordConstants.ts';

type Fields = { resetSent: boolean; resetEmail: string; isError: boolean; error: PasswordError | null };

const initialState = ImMap<Fields>({ resetSent: false, resetEmail: '', isError: false, error: null });

export function forgottenPasswordModalReducer(state = initialState, action: ForgottenPasswordAction): MapOf<Fields> {
  switch (action.type) {
    case PASSWORD_RESET_REQUESTED:
      return state.set('resetSent', true).set('resetEmail', action.email);
    case PASSWORD_RESET_REQUEST_FAILED:
      return state.set('isError', true).set('error', action.error);
    case PASSWORD_RESET_RESTARTED:
      // Forgets the outcome together with the address and error, which makes
      // ForgottenPasswordModal fall through to its form.
      return initialState;
    default:
      return state;
  }
}
