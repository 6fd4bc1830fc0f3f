import {
  CODE_EXPIRED_STATUS,
  PASSWORD_CHANGE_ROUTE,
  PASSWORD_CODE_ROUTE,
  PASSWORD_RESET_ROUTE,
  type ResetCodeResponse,
} from '#common/api/authApi.ts';
import { getNetwork } from '../../http/callerAddress.ts';
import { readText } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { passwordChangedMail, passwordResetMail } from '../mail/accountMails.ts';
import { endSessions } from '../sessions/endSessions.ts';
import { RESET_CODE_LIFETIME } from './codeStore.ts';
import { rememberBrowser } from './knownBrowsers.ts';
import { hashPassword } from './passwords.ts';
import { readEmail, readNewPassword } from './registration.ts';
import { getLimitKeys } from './signInLimit.ts';
import { confirmEmail } from './verification.ts';

const wrongCode = () => badRequest('This code is not valid.');

/** The answer never tells whether the address is known. */
function requestReset({ body, origin, users, codes, mailer, mailLimits }: GuestCall) {
  const email = readEmail(body);
  const hasRoom = mailLimits.takeRoomForReset(origin.ip);
  const user = users.getByEmail(email);
  if (hasRoom && user && !codes.isTooSoon('RESET', user._id)) {
    mailer.send(email, passwordResetMail(codes.issue('RESET', user._id, email)));
  }
  return {};
}

function requireResetCode({ codes, users }: GuestCall, code = '') {
  const issued = codes.find('RESET', code);
  if (!issued || users.get(issued.userId)?.email !== issued.email) throw wrongCode();
  if (Date.now() - issued.createdAt > RESET_CODE_LIFETIME)
    throw badRequest('This code has expired.', CODE_EXPIRED_STATUS);
  return issued;
}

const getResetEmail = (call: GuestCall): ResetCodeResponse => ({
  email: requireResetCode(call, call.params.code).email,
});

async function changePassword(call: GuestCall) {
  const { body, origin, db, users, codes, sessions, signInLimit, knownBrowsers, mailer } = call;
  const code = readText(body, 'code');
  const { userId, email } = requireResetCode(call, code);
  if (readEmail(body) !== email) throw wrongCode();

  const passwordHash = await hashPassword(readNewPassword(body), getNetwork(origin.ip));
  // Another request may have used the code in the meantime.
  requireResetCode(call, code);

  db.transaction(() => {
    users.setPasswordHash(userId, passwordHash);
    codes.revokeAll('RESET', userId);
    sessions.logActivity(userId, 'PASSWORD_CHANGE', null, origin);
    endSessions(call, sessions.getAllOfUser(userId), origin);
    knownBrowsers.removeAll(userId);
    mailer.send(email, passwordChangedMail());
  });
  // Whoever has read the mail gets in at once, however many have guessed before.
  rememberBrowser(call, userId);
  signInLimit.forget(getLimitKeys(email, origin.ip));
  // The address is confirmed last: whoever had signed up with somebody else's address is out by now, and must not get
  // what waits for that address.
  confirmEmail(call, userId, email);
  return {};
}

export const passwordRoutes: Route[] = [
  { method: 'POST', path: PASSWORD_RESET_ROUTE, access: 'open', handle: requestReset },
  { method: 'GET', path: `${PASSWORD_CODE_ROUTE}/:code`, access: 'open', handle: getResetEmail },
  { method: 'PUT', path: PASSWORD_CHANGE_ROUTE, access: 'open', handle: changePassword },
];
