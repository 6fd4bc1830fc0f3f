import { EMAIL_CHANGE_ROUTE, type EmailChangeResponse, PASSWORD_VERIFY_ROUTE } from '#common/api/accountApi.ts';
import { CURRENT_USER_ROUTE } from '#common/api/usersApi.ts';
import { ValidationError } from '#common/error/ValidationError.ts';
import { USER_UPDATE } from '#common/users/userConstants.ts';
import { getNetwork } from '../../http/callerAddress.ts';
import { readText } from '../../http/input.ts';
import { credentialsRequired } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { getConversations } from '../ai/conversationStore.ts';
import { isPasswordRight } from '../auth/passwords.ts';
import { readNewEmail, requireFreeEmail } from '../auth/registration.ts';
import { keepEmail, replaceEmail } from '../auth/verification.ts';
import { forgetAdded } from '../elementStore/dailyRoom.ts';
import { endSessions } from '../sessions/endSessions.ts';
import { tellOwnWindows } from '../users/tellOwnWindows.ts';
import { toOwnView } from '../users/userViews.ts';
import { leaveAllBoards } from './leftBoards.ts';

/** A token alone must not be a faster way to guess the password, so its user's failures are limited as those of signing in. */
async function requirePassword({ user, session, body, origin, users, sessions, signInLimit }: UserCall) {
  const limitKeys = [`user ${user._id}`];
  const requireTurn = () => signInLimit.requireTurn(limitKeys);
  const hash = users.getPasswordHash(user._id);
  const guess = { network: getNetwork(origin.ip), account: user._id, requireTurn };
  const isRight = await isPasswordRight(readText(body, 'password') ?? '', hash, guess);
  requireTurn();

  // The password may have been reset, or the account deleted, while the hash was worked out.
  if (!sessions.get(session.sid)) throw credentialsRequired();
  if (isRight) return;
  signInLimit.countFailure(limitKeys);
  throw new ValidationError({ field: 'password', message: 'The password is incorrect.' });
}

async function verifyPassword(call: UserCall) {
  await requirePassword(call);
  return {};
}

async function changeEmail(call: UserCall): Promise<EmailChangeResponse> {
  const { session, origin, db, users, sessions } = call;
  const userId = call.user._id;
  await requirePassword(call);
  // The address may have been verified while the hash was worked out.
  const user = users.get(userId) ?? call.user;
  const email = readNewEmail(call.body);
  if (email === user.email) return { user: toOwnView({ ...user, ...keepEmail(call, user) }, call.experiments) };
  requireFreeEmail(users, email);
  call.mailLimits.requireRoom(origin.ip);

  const otherSessions = sessions.getAllOfUser(userId).filter(({ sid }) => sid !== session.sid);
  const changes = db.transaction(() => {
    sessions.logActivity(userId, 'EMAIL_CHANGE', session.deviceId, origin);
    endSessions(call, otherSessions, origin);
    return replaceEmail(call, user, email);
  });
  tellOwnWindows(call, userId, changes);
  return { user: toOwnView({ ...user, ...changes }, call.experiments) };
}

async function deleteAccount(call: UserCall) {
  const { user, origin, db, users, sessions, chores, publisher, knownBrowsers } = call;
  const userId = user._id;
  await requirePassword(call);

  db.transaction(() => {
    endSessions(call, sessions.getAllOfUser(userId), origin);
    leaveAllBoards(call);
    chores.noteFilesOf(user.image);
    if (user.email) call.mailer.forget(user.email, { keepsInvitations: !user.isEmailVerified });
    call.codes.removeAllOf(userId);
    users.anonymise(userId);
    knownBrowsers.removeAll(userId);
    call.notifications.removeAllOf(userId);
    call.history.removeAllOf(userId);
    call.editLog.removeAllOf(userId);
    call.ids.removeAllOf(userId);
    forgetAdded(db, userId);
    getConversations(db, userId).removeAll();
  });
  publisher.publish([userId], { type: USER_UPDATE, userId, changes: { name: null, image: null, email: null } });
  await chores.workOff(call);
  return {};
}

export const accountRoutes: Route[] = [
  { method: 'POST', path: PASSWORD_VERIFY_ROUTE, handle: verifyPassword },
  { method: 'PUT', path: EMAIL_CHANGE_ROUTE, handle: changeEmail },
  { method: 'DELETE', path: CURRENT_USER_ROUTE, handle: deleteAccount },
];
