import { CLEAR_SESSION_ROUTE, LOGIN_ROUTE, REGISTER_ROUTE, type TokenResponse } from '#common/api/authApi.ts';
import { AppError } from '#common/error/AppError.ts';
import { RESPONSE_ERROR } from '#common/error/errorConstants.ts';
import { ValidationError } from '#common/error/ValidationError.ts';
import { readText } from '../../http/input.ts';
import { credentialsRequired } from '../../http/refusals.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { createAccount } from '../users/createAccount.ts';
import { hashPassword, isPasswordRight } from './passwords.ts';
import { readEmail, readRegistration } from './registration.ts';

async function login({ body, origin, users, sessions, signInLimit }: GuestCall): Promise<TokenResponse> {
  const email = readEmail(body);
  const password = readText(body, 'password') ?? '';
  const deviceId = readText(body, 'deviceId') ?? null;
  const accountKey = `account ${email}`;
  const limitKeys = [accountKey, `address ${origin.ip}`];

  signInLimit.requireTurn(limitKeys);
  const user = users.getByEmail(email);
  const isRight = await isPasswordRight(password, user && users.getPasswordHash(user._id));
  // Once more, or guesses that are sent side by side would all get their answer.
  signInLimit.requireTurn(limitKeys);

  if (!user || !isRight) {
    signInLimit.countFailure(limitKeys);
    throw credentialsRequired('The email address or the password is incorrect.');
  }
  if (user.isLocked)
    throw new AppError({ status: 403, code: RESPONSE_ERROR.LOCKED, message: 'This account is locked.' });

  signInLimit.forget(accountKey);
  return { token: await sessions.start(user._id, 'LOGIN', deviceId, origin) };
}

async function register(call: GuestCall): Promise<TokenResponse> {
  const { password, deviceId, ...registration } = readRegistration(call.body);
  const passwordHash = await hashPassword(password);

  // Nothing is awaited between this test and the insert, so two sign-ups cannot both pass it.
  const { email } = registration;
  if (call.users.getByEmail(email)) {
    throw new ValidationError({ field: 'email', value: email, message: 'An account with this email already exists.' });
  }
  const user = createAccount(call, registration, passwordHash);
  return { token: await call.sessions.start(user._id, 'REGISTER', deviceId, call.origin) };
}

function clearSession({ session, origin, sessions, publisher }: GuestCall) {
  if (session) {
    sessions.end(session, origin);
    publisher.closeSession(session);
  }
  return {};
}

export const authRoutes: Route[] = [
  { method: 'POST', path: LOGIN_ROUTE, access: 'open', handle: login },
  { method: 'POST', path: REGISTER_ROUTE, access: 'open', handle: register },
  { method: 'GET', path: CLEAR_SESSION_ROUTE, access: 'open', handle: clearSession },
];
