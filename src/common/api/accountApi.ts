import type { UserRecord } from '../users/userModel.ts';

export const PASSWORD_VERIFY_ROUTE = 'auth/password/verify';
export const EMAIL_CHANGE_ROUTE = 'users/me/email';
export const EMAIL_PREFERENCES_ROUTE = 'users/email/preferences';

/** The page to which the link at the foot of a mail leads. */
export const UNSUBSCRIBE_PAGE = '/unsubscribe';

export type Credentials = { email: string; password: string };

export type EmailChangeResponse = { user: UserRecord };

/** Without a signature, users can only unsubscribe their own address. */
export type UnsubscribeRequest = { email: string; unsubscribeType: number; signature?: string };
