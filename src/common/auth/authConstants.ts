import { SIGN_IN_PROVIDERS } from '../users/userConstants.ts';

/** The flow travels with the redirect of a sign-in through an outside identity service. */
export const AUTH_FLOWS = {
  SIGN_IN: 'sign-in',
  REGISTER: 'register',
  REGISTER_CONFIRM: 'register-confirm',
  AUTHORISATION: 'authorisation',
} as const;
export type AuthFlow = (typeof AUTH_FLOWS)[keyof typeof AUTH_FLOWS];

export const AUTH_FRAGMENT_PARAMS = { GOOGLE_SUB: 'google-sub', APPLE_SUB: 'apple-sub' } as const;

/** The `error` in the address to which a failed sign-in through an outside service comes back. */
export const OAUTH_ERROR = {
  ACCESS_DENIED: 'access_denied',
  USER_CANCELLED_AUTHORIZE: 'user_cancelled_authorize',
  UNREGISTERED_USER: 'unregistered_user',
  CONFIRMATION_FAILURE: 'confirmation_failure',
  EMAIL_CONFLICT: 'email_conflict',
  UNAVAILABLE: 'unavailable',
} as const;

export const getSignInProviderName = (provider?: string) =>
  provider?.toLowerCase() === SIGN_IN_PROVIDERS.APPLE ? 'Apple' : 'Google';

export const LOGOUT = 'LOGOUT';
