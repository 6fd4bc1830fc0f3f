/*
 * Holds what the change-password screen shows, as an immutable map. It begins as loading; the
 * initialised, expired and failed actions end that state, and a later success only adds
 * passwordUpdated.
 */
import { Map as ImMap, type MapOf } from 'immutable';
import type { PasswordError } from '../../password/passwordError.ts';
import type { ChangePasswordAction } from './changePasswordActions.ts';
import {
  PASSWORD_CHANGE_CODE_EXPIRED,
  PASSWORD_CHANGE_FAILED,
  PASSWORD_CHANGE_INITIALISED,
  PASSWORD_CHANGE_OPENED,
  PASSWORD_CHANGED,
} from './changePasswordConstants.ts';

/**
 * The flags are independent fields, so their priority is set by the order in which
 * ChangePasswordRoot reads them.
 */
type Fields = {
  isLoading: boolean;
  isError: boolean;
  isExpired: boolean;
  passwordUpdated: boolean;
  email: string;
  error: PasswordError | null;
  code: string | null;
};

const initialState = ImMap<Fields>({
  isLoading: true,
  isError: false,
  isExpired: false,
  passwordUpdated: false,
  email: '',
  error: null,
  code: null,
});

export function changePasswordModalReducer(state = initialState, action: ChangePasswordAction): MapOf<Fields> {
  switch (action.type) {
    case PASSWORD_CHANGE_OPENED:
      // Drops the flags, email, code and error of an earlier link in one go and returns to
      // loading.
      return initialState;
    case PASSWORD_CHANGE_INITIALISED:
      return state.set('isLoading', false).set('email', action.email).set('code', action.code);
    case PASSWORD_CHANGE_CODE_EXPIRED:
      return state.set('isLoading', false).set('isExpired', true);
    case PASSWORD_CHANGE_FAILED:
      return state.set('isLoading', false).set('isError', true).set('error', action.error);
    case PASSWORD_CHANGED:
      // The other fields stay as they are, with the email and code still in place.
      return state.set('passwordUpdated', true);
    default:
      return state;
  }
}
