import { pick } from 'es-toolkit';
import { CLEAR_SESSION_ROUTE, LOGIN_ROUTE, REGISTER_ROUTE, type TokenResponse } from '#common/api/authApi.ts';
import { AppError } from '#common/error/AppError.ts';
import { RESPONSE_ERROR } from '#common/error/errorConstants.ts';
import { ValidationError } from '#common/error/ValidationError.ts';
import { USER_UPDATE } from '#common/users/userConstants.ts';
import { getNetwork } from '../../http/callerAddress.ts';
import { readText } from '../../http/input.ts';
import { credentialsRequired } from '../../http/refusals.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { findInvitation, takeOffer } from '../invitations/acceptance.ts';
import { linkSharedBoards } from '../invitations/invitedUsers.ts';
import { liesOnOrUnder } from '../permissions/rights.ts';
import { endSessions } from '../sessions/endSessions.ts';
import { createAccount } from '../users/createAccount.ts';
import { addHomeAlias } from '../users/homeAliases.ts';
import type { StoredUser } from '../users/userStore.ts';
import { findKnownBrowser, rememberBrowser } from './knownBrowsers.ts';
import { hashPassword, isPasswordRight } from './passwords.ts';
import { readDeviceId, readEmail, readRegistration, requireFreeEmail } from './registration.ts';
import { getLimitKeys } from './signInLimit.ts';
import { sendVerificationMail } from './verification.ts';

async function login(call: GuestCall): Promise<TokenResponse> {
  const { body, origin, users, sessions, signInLimit } = call;
  const email = readEmail(body);
  const password = readText(body, 'password') ?? '';
  const known = users.getByEmail(email);
  const browser = known && findKnownBrowser(call, known._id);
  const limitKeys = getLimitKeys(email, origin.ip, browser);
  const requireTurn = () => signInLimit.requireTurn(limitKeys);

  const hash = known && users.getPasswordHash(known._id);
  const guess = { network: getNetwork(origin.ip), account: email, isKnown: browser !== undefined, requireTurn };
  const isRight = await isPasswordRight(password, hash, guess);
  // The limit is tested again after the wait: guesses that are sent side by side would otherwise all get their answer.
  requireTurn();

  // A lock, a new password or a new address may have come meanwhile. No session may outlive that.
  const user = users.getByEmail(email);
  if (!user || !isRight || hash !== users.getPasswordHash(user._id)) {
    signInLimit.countFailure(limitKeys);
    throw credentialsRequired('The email address or the password is incorrect.');
  }
  if (user.isLocked)
    throw new AppError({ status: 403, code: RESPONSE_ERROR.LOCKED, message: 'This account is locked.' });

  signInLimit.forget(limitKeys);
  rememberBrowser(call, user._id);
  return { token: await sessions.start(user._id, 'LOGIN', readDeviceId(body), origin) };
}

/**
 * A guest who signs up on a published board, or on one within it, finds the published one again at home. The link stays
 * the only right to it.
 */
function linkPublishedBoard(call: GuestCall, user: StoredUser) {
  const boardId = readText(call.body, 'publicBoardId');
  const permission = call.permissions.getActive(readText(call.body, 'permissionId') ?? '');
  if (!boardId || !permission || call.elements.getNearestBoardId(boardId) !== boardId) return;
  if (liesOnOrUnder(call.elements.get, boardId, permission.boardId)) {
    addHomeAlias(call, user, { linkTo: permission.boardId, permissionId: permission.id });
  }
}

async function register(call: GuestCall): Promise<TokenResponse> {
  const { password, deviceId, inviteCode, ...registration } = readRegistration(call.body);
  const passwordHash = await hashPassword(password, getNetwork(call.origin.ip));

  // Nothing is awaited between these tests and the insert, so two sign-ups cannot both pass them.
  const { email } = registration;
  const invitation = inviteCode ? findInvitation(call, inviteCode) : undefined;
  if (inviteCode && !invitation)
    throw new ValidationError({ field: 'inviteCode', message: 'This invitation is not valid' });
  requireFreeEmail(call.users, email);
  const invited = invitation?.email === email ? invitation.invited : undefined;

  const user = call.db.transaction(() => {
    const account = createAccount(call, registration, passwordHash, invited);
    linkSharedBoards(call, account);
    linkPublishedBoard(call, account);
    if (invitation && !invited) takeOffer(call, invitation, account);
    // An account without the mail can ask for it later.
    if (call.mailLimits.takeRoom(call.origin.ip)) sendVerificationMail(call, account);
    return account;
  });
  const userId = user._id;
  // Whoever has shared a board with the invited person knows no more than the address.
  const changes = pick(user, ['name', 'isRegistered', 'isInvited']);
  if (invited) call.publisher.publish([userId], { type: USER_UPDATE, userId, changes });
  rememberBrowser(call, userId);
  return { token: await call.sessions.start(userId, 'REGISTER', deviceId, call.origin) };
}

function clearSession(call: GuestCall) {
  if (call.session) endSessions(call, [call.session], call.origin);
  return {};
}

export const authRoutes: Route[] = [
  { method: 'POST', path: LOGIN_ROUTE, access: 'open', handle: login },
  { method: 'POST', path: REGISTER_ROUTE, access: 'open', handle: register },
  { method: 'GET', path: CLEAR_SESSION_ROUTE, access: 'open', handle: clearSession },
];
