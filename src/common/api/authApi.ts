export const LOGIN_ROUTE = 'auth/login';
export const REGISTER_ROUTE = 'auth/register';
export const CLEAR_SESSION_ROUTE = 'auth/clear-session';
/** Followed by a slash and the invitation's code. */
export const INVITATION_ROUTE = 'auth/invitation';

/** The name under which a sign-in that ends in a redirect puts the token into the address fragment. */
export const AUTH_TOKEN = 'token';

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
  /** The published board, and the link to it, from which a guest signs up. */
  publicBoardId?: string;
  permissionId?: string;
  guestAbGroup?: string;
  utm?: Partial<Record<string, string>>;
};

export type TokenResponse = { token: string };

/** `_id` is the user, `sid` the session. */
export type SessionTokenClaims = { _id: string; sid: string; iat: number };

export type InvitationResponse = { email: string };
