import { INVITATION_ROUTE, type InvitationResponse } from '#common/api/authApi.ts';
import { SEND_INVITES_ROUTE } from '#common/api/mailApi.ts';
import { notFound } from '../../http/refusals.ts';
import type { GuestCall, Route, UserCall } from '../../http/route.ts';
import { invitationMail } from '../mail/accountMails.ts';
import { countAgainstLimits, readInvites, requireVerifiedSender } from './inviteChecks.ts';
import { findInvitedUser, getOrAddInvitedUser } from './invitedUsers.ts';

/** People who have an account get no mail, and the sender does not learn who they are. */
function sendInvites(call: UserCall) {
  const { body, user, db, users, codes, mailer } = call;
  requireVerifiedSender(call);
  const { emails, message } = readInvites(body, 'emails');

  db.transaction(() => {
    countAgainstLimits(call, emails.length);
    for (const [place, email] of emails.filter((address) => !users.getByEmail(address)).entries()) {
      const code = codes.issue('INVITATION', getOrAddInvitedUser(call, email, place)._id, email);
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
