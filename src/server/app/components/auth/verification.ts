import { AUTH_PAGES, REQUEST_VERIFICATION_ROUTE, VERIFY_EMAIL_ROUTE } from '#common/api/authApi.ts';
import { EMAIL_VERIFICATION_ERRORS } from '#common/users/emailVerificationConstants.ts';
import { readText } from '../../http/input.ts';
import { badRequest, tooManyRequests } from '../../http/refusals.ts';
import { type GuestCall, Redirect, type Route, type UserCall } from '../../http/route.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { mergeInvitedUser } from '../invitations/invitedUsers.ts';
import { verificationMail } from '../mail/accountMails.ts';
import { tellOwnWindows } from '../users/tellOwnWindows.ts';
import type { StoredUser } from '../users/userStore.ts';

const { CODE_REQUIRED, CODE_INVALID, USER_NO_LONGER_EXISTS } = EMAIL_VERIFICATION_ERRORS;

export function sendVerificationMail({ codes, mailer }: ServiceContext, { _id, email, isEmailVerified }: StoredUser) {
  if (email && !isEmailVerified) mailer.send(email, verificationMail(codes.issue('VERIFICATION', _id, email)));
}

/** To be called within a transaction. Answers what has changed about the user. */
export function replaceEmail(context: ServiceContext, user: StoredUser, email: string) {
  const changes = { email, isEmailVerified: false };
  context.users.update(user._id, changes);
  context.codes.revokeAll('RESET', user._id);
  sendVerificationMail(context, { ...user, ...changes });
  return changes;
}

/** For a user who has shown that mail to the address reaches them. */
export function confirmEmail(context: ServiceContext, userId: string, email: string) {
  const changes = { isEmailVerified: true };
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
  return user.email === issued.email ? new Redirect(AUTH_PAGES.VERIFY_EMAIL, { code }) : toFailurePage(CODE_INVALID);
}

/** The code keeps working, since people press twice. */
function verify(call: GuestCall) {
  const issued = call.codes.find('VERIFICATION', readText(call.body, 'code') ?? '');
  if (!issued || call.users.get(issued.userId)?.email !== issued.email) throw badRequest('This code is not valid.');
  confirmEmail(call, issued.userId, issued.email);
  return {};
}

export const verificationRoutes: Route[] = [
  { method: 'GET', path: REQUEST_VERIFICATION_ROUTE, handle: requestVerification },
  { method: 'GET', path: VERIFY_EMAIL_ROUTE, access: 'open', handle: showVerification },
  { method: 'POST', path: VERIFY_EMAIL_ROUTE, access: 'open', handle: verify },
];
