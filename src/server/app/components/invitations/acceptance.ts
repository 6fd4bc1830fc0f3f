import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { canRead, isBlocked, isOwner } from '#common/permissions/permissionUtil.ts';
import type { ServiceContext, Stores } from '../../serviceContext.ts';
import { isDeleted } from '../elementStore/elementRows.ts';
import { getPermission, liesOnOrUnder } from '../permissions/rights.ts';
import { giveAccess } from '../sharing/access.ts';
import { announceAcl } from '../sharing/announceAccess.ts';
import type { StoredUser } from '../users/userStore.ts';

/** Answers nothing for a code that is unknown, or whose invited person has an account by now. */
export function findInvitation({ codes, users }: Stores, code: string) {
  const issued = codes.find('INVITATION', code);
  const invited = users.get(issued?.userId ?? '');
  return issued && invited?.isInvited ? { ...issued, code, invited } : undefined;
}

type Invitation = NonNullable<ReturnType<typeof findInvitation>>;

/** The board that the code's mail is about, if the user can open it. */
export function findOpenBoardId({ codes, elements }: Stores, code: string, userId: string) {
  const boardId = codes.find('INVITATION', code)?.boardId;
  const board = boardId && elements.get(boardId);
  return board && !isDeleted(board) && canRead(getPermission(elements, { userId }, boardId)) ? boardId : undefined;
}

type Offer = { boardId: string; value: number };

/**
 * What the invitation is worth to others. People have several addresses, and pass mails on: one account with another
 * address gets what the invited person may do on the board of that mail at this moment. No code brings back who was removed.
 */
export function findOffer(
  { elements }: Stores,
  { boardId, isPassedOn, invited }: Invitation,
  userId?: string,
): Offer | undefined {
  const board = boardId && !isPassedOn && elements.get(boardId);
  if (!board || isDeleted(board)) return undefined;

  const held = getPermission(elements, { userId }, boardId);
  const invitedValue = getPermission(elements, { userId: invited._id }, boardId);
  const value = invitedValue & PERMISSION_VALUES.FULL_ACCESS;
  const isWorthTaking = canRead(invitedValue) && !isBlocked(held) && (value & ~held) !== 0;
  return isWorthTaking ? { boardId, value } : undefined;
}

/** Boards on it that are closed to the invited person, or less open, are so for the account, but take nothing from it. */
function keepLimits(context: ServiceContext, { boardId, value }: Offer, invitedId: string, userId: string) {
  const { elements } = context;
  for (const id of elements.getBoardIdsNaming(invitedId).filter((each) => each !== boardId)) {
    const board = elements.get(id);
    const held = getPermission(elements, { userId }, id);
    const isOwn = board?.acl?.[userId] !== undefined || isOwner(held);
    if (!board || isOwn || !liesOnOrUnder(elements.get, id, boardId)) continue;

    const invitedValue = board.acl?.[invitedId] ?? 0;
    const limit = isBlocked(invitedValue) ? held || invitedValue : held | (invitedValue & value);
    elements.save({ ...board, acl: { ...board.acl, [userId]: limit } });
    announceAcl(context, id);
  }
}

/** For an account with another address than the invited one. Answers the board that it has got. */
export function takeOffer(context: ServiceContext, invitation: Invitation, account: StoredUser) {
  const offer = findOffer(context, invitation, account._id);
  if (!offer) return undefined;

  const { boardId, value } = offer;
  context.db.transaction(() => {
    context.codes.notePassedOn(invitation.code);
    keepLimits(context, offer, invitation.invited._id, account._id);
    giveAccess(context, { boardId, person: account, actorId: account._id }, value);
  });
  return boardId;
}
