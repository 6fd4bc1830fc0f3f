import { AUTH_PAGES, REQUEST_VERIFICATION_ROUTE, VERIFY_EMAIL_ROUTE } from '#common/api/authApi.ts';
import { EMAIL_VERIFICATION_ERRORS } from '#common/users/emailVerificationConstants.ts';
import { readText } from '../../http/input.ts';
import { badRequest, forbidden, tooManyRequests } from '../../http/refusals.ts';
import { type GuestCall, Redirect, type Route, type UserCall } from '../../http/route.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { mergeInvitedUser } from '../invitations/invitedUsers.ts';
import { emailChangeMail, verificationMail } from '../mail/accountMails.ts';
import { tellOwnWindows } from '../users/tellOwnWindows.ts';
import type { StoredUser } from '../users/userStore.ts';
import { getUnverifiedEmail } from './mailedCodes.ts';
import { requireFreeEmail } from './registration.ts';

const { CODE_REQUIRED, CODE_INVALID, USER_NO_LONGER_EXISTS } = EMAIL_VERIFICATION_ERRORS;

export function sendVerificationMail({ codes, mailer }: ServiceContext, user: StoredUser) {
  const email = getUnverifiedEmail(user);
  if (email) mailer.send(email, verificationMail(codes.issue('VERIFICATION', user._id, email), Boolean(user.newEmail)));
}

/**
 * A verified address stays until the new one is verified: one with a typo would else give the account to a stranger. To be
 * called within a transaction. Answers what has changed about the user.
 */
export function replaceEmail(context: ServiceContext, user: StoredUser, email: string) {
  const { codes, mailer, users } = context;
  const changes: Partial<StoredUser> = user.isEmailVerified ? { newEmail: email } : { email };
  users.update(user._id, changes);
  if (user.isEmailVerified && user.email) mailer.send(user.email, emailChangeMail(email));
  else codes.revokeAll('RESET', user._id);
  sendVerificationMail(context, { ...user, ...changes });
  return changes;
}

/** For a user who gives up a change that is not verified yet. */
export function keepEmail(context: ServiceContext, { _id }: StoredUser) {
  const changes = { newEmail: null };
  context.users.update(_id, changes);
  tellOwnWindows(context, _id, changes);
  return changes;
}

/** For a user who has shown that mail to the address reaches them. Any other one that was to take its place is given up. */
export function confirmEmail(context: ServiceContext, userId: string, email: string) {
  const changes = { email, newEmail: null, isEmailVerified: true };
  context.db.transaction(() => {
    context.users.update(userId, changes);
    mergeInvitedUser(context, email, userId);
  });
  tellOwnWindows(context, userId, changes);
}

function requestVerification(call: UserCall) {
  if (call.codes.isTooSoon('VERIFICATION', call.user._id)) {
    throw tooManyRequests('Please wait a while before sending the verification email again.');
  }
  call.mailLimits.requireRoom(call.origin.ip);
  sendVerificationMail(call, call.user);
  return {};
}

const toFailurePage = (errorCode: number, email?: string) =>
  new Redirect(AUTH_PAGES.VERIFICATION_FAILURE, { errorCode: String(errorCode), email });

/** Changes nothing, since mail programs and scanners follow links ahead of their readers. */
function showVerification({ query, codes, users }: GuestCall) {
  const code = readText(query, 'code');
  if (!code) return toFailurePage(CODE_REQUIRED);

  const issued = codes.find('VERIFICATION', code);
  if (!issued) return toFailurePage(CODE_INVALID);

  const user = users.get(issued.userId);
  if (!user?.email) return toFailurePage(USER_NO_LONGER_EXISTS, issued.email);
  const isValid = [user.email, user.newEmail].includes(issued.email);
  return isValid ? new Redirect(AUTH_PAGES.VERIFY_EMAIL, { code }) : toFailurePage(CODE_INVALID);
}

/**
 * The code keeps working, since people press twice. It does so only for who is logged in to its account: that may be a
 * stranger's, or have got the address by a typo, and would be handed what is meant for the address.
 */
function verify(call: GuestCall) {
  const { codes, users, user: caller } = call;
  const issued = codes.find('VERIFICATION', readText(call.body, 'code') ?? '');
  const user = issued && users.get(issued.userId);
  if (!user || ![user.email, user.newEmail].includes(issued.email)) throw badRequest('This code is not valid.');
  if (caller?._id !== user._id) throw forbidden('Log in to the account that this email is about.');

  if (getUnverifiedEmail(user) !== issued.email) return {};
  if (user.email !== issued.email) requireFreeEmail(users, issued.email);
  confirmEmail(call, user._id, issued.email);
  return {};
}

export const verificationRoutes: Route[] = [
  { method: 'GET', path: REQUEST_VERIFICATION_ROUTE, handle: requestVerification },
  { method: 'GET', path: VERIFY_EMAIL_ROUTE, access: 'open', handle: showVerification },
  { method: 'POST', path: VERIFY_EMAIL_ROUTE, access: 'open', handle: verify },
];
