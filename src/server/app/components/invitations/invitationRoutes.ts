import { INVITATION_ROUTE, type InvitationResponse } from '#common/api/authApi.ts';
import { MAX_INVITES_PER_REQUEST, SEND_INVITES_ROUTE } from '#common/api/mailApi.ts';
import { ValidationError } from '#common/error/ValidationError.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import { EMAIL_FIELD, EMAIL_REGEX } from '#common/validation/validationConstants.ts';
import { type Fields, readList, readText } from '../../http/input.ts';
import { forbidden, notFound, tooManyRequests } from '../../http/refusals.ts';
import type { GuestCall, Route, UserCall } from '../../http/route.ts';
import { invitationMail } from '../mail/accountMails.ts';
import { findInvitedUser, getOrAddInvitedUser } from './invitedUsers.ts';

const MAX_INVITES_PER_DAY = 200;
const MAX_MESSAGE_LENGTH = 5000;

const invalid = (field: string, message: string) => new ValidationError({ field, message });

function readInvites(body: Fields) {
  const emails = [...new Set(readList(body, 'emails').map((email) => email.toLowerCase()))];
  const message = readText(body, 'message')?.trim() ?? '';

  if (emails.length === 0) throw invalid('emails', 'Enter at least one email address');
  if (emails.length > MAX_INVITES_PER_REQUEST) {
    throw invalid('emails', `You can invite up to ${MAX_INVITES_PER_REQUEST} people at once`);
  }
  if (emails.some((email) => email.length > EMAIL_FIELD.maxLength || !EMAIL_REGEX.test(email))) {
    throw invalid('emails', 'Not a valid email');
  }
  if (message.length > MAX_MESSAGE_LENGTH)
    throw invalid('message', `Must be less than ${MAX_MESSAGE_LENGTH} characters`);
  return { emails, message };
}

function countAgainstDailyLimit({ db, user }: UserCall, count: number) {
  if (user.flags?.disableInviteLimit) return;

  db.run('DELETE FROM sent_invites WHERE sent_at <= ?', Date.now() - DAY);
  db.run('INSERT INTO sent_invites VALUES (?, ?, ?)', user._id, Date.now(), count);
  const sent = db.get<{ total: number }>('SELECT sum(count) AS total FROM sent_invites WHERE user_id = ?', user._id);
  if (sent && sent.total > MAX_INVITES_PER_DAY) {
    throw tooManyRequests(`You can send up to ${MAX_INVITES_PER_DAY} invitations a day. Please try again tomorrow.`);
  }
}

/** People who have an account get no mail, and the sender does not learn who they are. */
function sendInvites(call: UserCall) {
  const { body, user, db, users, codes, mailer } = call;
  if (!user.isEmailVerified) throw forbidden('Please verify your email before inviting people.');
  const { emails, message } = readInvites(body);

  db.transaction(() => {
    countAgainstDailyLimit(call, emails.length);
    for (const email of emails.filter((address) => !users.getByEmail(address))) {
      const code = codes.issue('INVITATION', getOrAddInvitedUser(call, email)._id, email);
      mailer.send(email, invitationMail(code, user, message));
    }
  });
  return {};
}

function getInvitation(call: GuestCall): InvitationResponse {
  const email = findInvitedUser(call, call.params.code ?? '')?.email;
  if (!email) throw notFound('This invitation is not valid.');
  return { email };
}

export const invitationRoutes: Route[] = [
  { method: 'POST', path: SEND_INVITES_ROUTE, handle: sendInvites },
  { method: 'GET', path: `${INVITATION_ROUTE}/:code`, access: 'open', handle: getInvitation },
];
