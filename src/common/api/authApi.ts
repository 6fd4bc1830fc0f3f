export const LOGIN_ROUTE = 'auth/login';
export const REGISTER_ROUTE = 'auth/register';
export const CLEAR_SESSION_ROUTE = 'auth/clear-session';
/** The route is followed by a slash and the invitation's code. Posted to, it accepts the invitation for the caller. */
export const INVITATION_ROUTE = 'auth/invitation';
export const PASSWORD_RESET_ROUTE = 'auth/password/reset';
/** The route is followed by a slash and the reset code. */
export const PASSWORD_CODE_ROUTE = 'auth/password/code';
export const PASSWORD_CHANGE_ROUTE = 'auth/password/change';
export const REQUEST_VERIFICATION_ROUTE = 'auth/email/request-verification';
/** Mails link to it: fetched, it leads to a page whose button posts the code. */
export const VERIFY_EMAIL_ROUTE = 'auth/email/verify';
/** The route is followed by a slash and the provider. */
export const SOCIAL_SIGN_IN_ROUTE = 'auth/social';
export const GOOGLE_AUTHORISATION_ROUTE = 'auth/google/authorisation-redirect';

/** The pages to which the service's mails and redirects lead. */
export const AUTH_PAGES = {
  LOGIN: '/login',
  REGISTER: '/register',
  FORGOTTEN_PASSWORD: '/forgotten-password',
  CHANGE_PASSWORD: '/change-password',
  VERIFY_EMAIL: '/verify-email',
  VERIFICATION_SUCCESS: '/verification-success',
  VERIFICATION_FAILURE: '/verification-failure',
} as const;

export const CODE_EXPIRED_STATUS = 410;

/** The name under which a sign-in that ends in a redirect puts the token into the address fragment. */
export const AUTH_TOKEN = 'token';
/** A secret that goes out with a sign-in through an outside service, and must come back beside the token. */
export const AUTH_STATE = 'state';
/** Where a tab keeps the secret of a sign-in through an outside service. */
export const AUTH_STATE_STORAGE_KEY = 'quorvine.sign_in.state';

export type LoginRequest = { email: string; password: string; deviceId?: string | null };

export type RegisterRequest = LoginRequest & {
  givenName: string;
  familyName: string;
  agreeToTerms: boolean;
  subscribeToProductUpdates?: boolean;
  inviteCode?: string;
  referrerCode?: string;
  marketingReferralCode?: string;
  initialEducation?: number;
  onboarding?: string;
  registrationAvenue?: string;
  registrationEntryPoint?: string;
  /** The id that ties the visit before the sign-up to the new user, where there is product analytics. */
  amplitudeDeviceId?: string;
  /** The published board, and the link to it, from which a guest signs up. */
  publicBoardId?: string;
  permissionId?: string;
  /** Flags for a service that switches features on by itself. The local one leaves that to its staff. */
  featureFlags?: string;
  guestAbGroup?: string;
  utm?: Partial<Record<string, string>>;
};

export type TokenResponse = { token: string };

/** `_id` is the user, `sid` the session. */
export type SessionTokenClaims = { _id: string; sid: string; iat: number };

export type InvitationResponse = {
  /** The address that was invited. */
  email: string;
  /** Whether somebody has signed up with the address. They have yet to verify it. */
  hasAccount: boolean;
  /** Whether it opens its board to an account with another address, such as the caller's. */
  isForOthers: boolean;
  /** The board that it is about, if the caller has no more need of it to open that. */
  openBoardId?: string;
};

/** Without a board, what was shared lies on the home board. */
export type InvitationAcceptedResponse = { boardId?: string };

export type ResetCodeResponse = { email: string };
export type PasswordChangeRequest = { email: string; code: string; password: string };
