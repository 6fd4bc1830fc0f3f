/** Travels with the redirect of a sign-in through an outside identity service. */
export const AUTH_FLOWS = {
  SIGN_IN: 'sign-in',
  REGISTER: 'register',
  REGISTER_CONFIRM: 'register-confirm',
  AUTHORISATION: 'authorisation',
} as const;
export type AuthFlow = (typeof AUTH_FLOWS)[keyof typeof AUTH_FLOWS];

export const AUTH_FRAGMENT_PARAMS = { GOOGLE_SUB: 'google-sub', APPLE_SUB: 'apple-sub' } as const;

export const LOGOUT = 'LOGOUT';
