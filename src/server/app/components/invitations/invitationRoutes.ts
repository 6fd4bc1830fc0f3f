/*
 * Mails invitations, tells the holder of a code what it is good for, and lets a logged-in user
 * accept it. Sending issues a code bound to an invited record for the address. Accepting takes one
 * of two ways: an account with the invited address gets that address confirmed, while an account
 * with another one may take the offer of the mail's board. The view of a code relies on the same
 * lookups as accepting it, so the two agree on what it is worth.
 */
import { INVITATION_ROUTE, type InvitationAcceptedResponse, type InvitationResponse } from '#common/api/authApi.ts';
import { SEND_INVITES_ROUTE } from '#common/api/mailApi.ts';
import { COMMUNICATION_PREFERENCES } from '#common/users/userConstants.ts';
import { wantsCommunication } from '#common/users/utils/userPropertyUtils.ts';
import { forbidden, notFound } from '../../http/refusals.ts';
import type { GuestCall, Route, UserCall } from '../../http/route.ts';
import { confirmEmail } from '../auth/verification.ts';
import { invitationMail } from '../mail/accountMails.ts';
import { findInvitation, findOffer, findOpenBoardId, takeOffer } from './acceptance.ts';
import { countAgainstLimits, readInvites, requireVerifiedSender } from './inviteChecks.ts';
import { getOrAddInvitedUser } from './invitedUsers.ts';

const { SHARED_BOARDS } = COMMUNICATION_PREFERENCES;

/** People who have an account get no mail, and the sender does not learn who they are. */
function sendInvites(call: UserCall) {
  const { body, user, db, users, codes, mailer, unsubscribeLinks } = call;
  requireVerifiedSender(call);
  const { emails, message } = readInvites(body, 'emails');

  db.transaction(() => {
    // Counts every address, also those left out below, so that the limit does not give away who
    // has an account.
    countAgainstLimits(call, emails.length);
    // The place counts the addresses that remain: if the second of three has an account, the third
    // gets place 1.
    for (const [place, email] of emails.filter((address) => !users.getByEmail(address)).entries()) {
      const invited = getOrAddInvitedUser(call, email, place);
      if (!wantsCommunication(invited, 'emailPreferences', SHARED_BOARDS)) continue;
      const code = codes.issue('INVITATION', invited._id, email);
      const unsubscribePath = unsubscribeLinks.getPath(email, SHARED_BOARDS);
      mailer.send(email, { ...invitationMail(code, user, message), unsubscribePath });
    }
  });
  return {};
}

const noInvitation = () => notFound('This invitation is no longer valid.');

function getInvitation(call: GuestCall): InvitationResponse {
  const { params, user, users } = call;
  const code = params.code ?? '';
  const invitation = findInvitation(call, code);
  const isForOthers = invitation !== undefined && findOffer(call, invitation, user?._id) !== undefined;
  const hasUse = isForOthers || (invitation && invitation.email === user?.email);
  // A code of no use to this user may still lead back to its board, as for somebody who accepted
  // it earlier.
  const openBoardId = user && !hasUse ? findOpenBoardId(call, code, user._id) : undefined;

  // Once the invited person has an account there is no invitation to read the address from, so the
  // user's own stands in, provided that the board is open to them.
  const email = invitation?.email ?? (openBoardId && user?.email);
  if (!email) throw noInvitation();
  return { email, hasAccount: users.getByEmail(email) !== undefined, isForOthers, openBoardId };
}

/**
 * The mail has reached whoever has the code, so it verifies the address of the account that they are logged in to, and of
 * no other: somebody else may have signed up with it.
 */
function acceptInvitation(call: UserCall): InvitationAcceptedResponse {
  const { user, params } = call;
  const invitation = findInvitation(call, params.code ?? '');
  if (!invitation) throw noInvitation();
  if (user.email === invitation.email) {
    confirmEmail(call, user._id, invitation.email);
    // Looked up after the confirmation, which is what brings the account its rights on the board.
    // It stays undefined for a code without a board.
    return { boardId: findOpenBoardId(call, invitation.code, user._id) };
  }
  const boardId = takeOffer(call, invitation, user);
  if (!boardId) throw forbidden(`This invitation is only for ${invitation.email}.`);
  return { boardId };
}

export const invitationRoutes: Route[] = [
  { method: 'POST', path: SEND_INVITES_ROUTE, handle: sendInvites },
  { method: 'GET', path: `${INVITATION_ROUTE}/:code`, access: 'open', handle: getInvitation },
  { method: 'POST', path: `${INVITATION_ROUTE}/:code`, handle: acceptInvitation },
];
