import { uniqBy } from 'es-toolkit';
import {
  type EditorsResponse,
  getEditorRoute,
  getEditorsRoute,
  getOwnerRoute,
  getShareRoute,
} from '#common/api/sharingApi.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { getAcl, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { ACCESS_BITS, PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { getGoverningBoards, isEditorByName } from '#common/permissions/permissionResolver.ts';
import { canRead, isBlocked, isFullAccess, isOwner } from '#common/permissions/permissionUtil.ts';
import { readList, readText } from '../../http/input.ts';
import { badRequest, forbidden, noSuchUser } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { oneOf, optional } from '../../parsers.ts';
import { getOwnerId } from '../elementChanges/elementWrites.ts';
import { countAgainstLimits, readInvites, requireVerifiedSender } from '../invitations/inviteChecks.ts';
import { getOrAddInvitedUser } from '../invitations/invitedUsers.ts';
import { getPermission, isNamedOn } from '../permissions/rights.ts';
import type { StoredUser } from '../users/userStore.ts';
import { getShownEmail, makeToForeignView } from '../users/userViews.ts';
import { giveAccess, handOverBoard, holdsTakenBoards, takeAccess } from './access.ts';
import { getLinkToPassOn } from './linkInvites.ts';
import { requireBoard, requireManagedBoard, requireShareableBoard } from './sharedBoard.ts';
import { describeAccess, sendShareMail } from './shareMail.ts';

const { READ_ONLY, READ_AND_FEEDBACK, FULL_ACCESS } = PERMISSION_VALUES;
const parseValue = optional(oneOf([READ_ONLY, READ_AND_FEEDBACK, FULL_ACCESS]));

function requirePerson({ users }: UserCall, userId: string | undefined) {
  const person = users.get(userId ?? '');
  if (!person?.email) throw noSuchUser();
  return person;
}

/**
 * The boards around one whose people the user may know, with their addresses: those of an owner who has let them in by name.
 * Somebody can put a board of their own onto one that they hold by a link, and take such a one home.
 */
function getFamiliarBoards({ elements, user }: UserCall, boardId: string) {
  const getOwner = (board: ElementLike) => getOwnerId(elements, getElementId(board) ?? '');
  const boards = getGoverningBoards(elements.get, boardId);
  const ownerIds = boards.filter((board) => canRead(getAcl(board)?.[user._id])).map(getOwner);
  return boards.filter((board) => ownerIds.includes(getOwner(board)));
}

/** Of others' boards on their own, they learn only the names. */
function getKnownBoards(call: UserCall, boardId: string) {
  const { elements, user } = call;
  const familiar = getFamiliarBoards(call, boardId);
  return getGoverningBoards(elements.get, boardId).filter(
    (board) => familiar.includes(board) || isNamedOn(elements.get, getElementId(board) ?? '', user._id),
  );
}

/** Ids stand on every published board, and sharing shows a person's address: a stranger is invited by that alone. */
function requireAcquaintance(call: UserCall, personId: string) {
  const { elements, user } = call;
  const isKnownOn = (id: string) =>
    getPersonEntries(getFamiliarBoards(call, id)).some(({ aclId }) => aclId === personId);

  if (![personId, user._id].some((id) => elements.getBoardIdsNaming(id).some(isKnownOn))) throw noSuchUser();
  return requirePerson(call, personId);
}

/** Anybody can sign up under any address, so an account counts for its address only once it has verified it. */
function findOrInvite(call: UserCall, email: string, place: number) {
  const account = call.users.getByEmail(email);
  return account?.isEmailVerified ? account : getOrAddInvitedUser(call, email, place);
}

/** An invitation never lowers what somebody holds. One that would is refused, so that the sender learns why. */
function requireNoLoss({ elements }: UserCall, boardId: string, person: StoredUser, value: number) {
  const held = getPermission(elements, { userId: person._id }, boardId);
  if (isBlocked(held) || (held & FULL_ACCESS & ~value) === 0) return;

  const name = person.name?.displayName || person.email;
  if (isOwner(held)) throw badRequest(`${name} is the owner of this board.`);
  throw badRequest(
    `${name} can ${describeAccess(held)} this board already. Remove them from it first to invite them to ${describeAccess(value)} it.`,
  );
}

/** By name, or by the link alone. Who gets the link learns nothing of the board's people by it, nor does its sender. */
async function share(call: UserCall) {
  const { body, db, elements, user } = call;
  const board = requireShareableBoard(call);
  requireVerifiedSender(call);

  const link = isEditorByName(elements.get, board._id, user._id) ? undefined : await getLinkToPassOn(call, board._id);
  const value = link?.value ?? parseValue(body.permissions) ?? FULL_ACCESS;
  const userIds = readList(body, 'addUserIds');
  const { emails, message } = readInvites(body, 'addNewUserEmails', userIds.length);
  const people = db.transaction(() => {
    countAgainstLimits(call, userIds.length + emails.length);
    const pickedEmails = userIds.flatMap((id) => requireAcquaintance(call, id).email ?? []);
    const invited = [...pickedEmails, ...emails].map((email, place) => findOrInvite(call, email, place));
    if (link) return invited.filter(({ _id }) => !isBlocked(getPermission(elements, { userId: _id }, board._id)));
    for (const person of invited) requireNoLoss(call, board._id, person, value);
    return invited;
  });

  const ownerId = getOwnerId(elements, board._id);
  for (const person of uniqBy(people, ({ _id }) => _id).filter(({ _id }) => _id !== ownerId)) {
    if (!link) giveAccess(call, { boardId: board._id, person, actorId: user._id }, value);
    sendShareMail(call, person, { board, value, message, linkPath: link?.path });
  }
  return {};
}

function getEditors(call: UserCall): EditorsResponse {
  const { elements, users, history, user } = call;
  const boardId = requireBoard(call, ACCESS_BITS.READ)._id;
  const boards = getGoverningBoards(elements.get, boardId);
  const entries = isNamedOn(elements.get, boardId, user._id) ? getPersonEntries(getKnownBoards(call, boardId)) : [];
  const people = entries.flatMap(({ aclId }) => users.get(aclId) ?? []);

  const visits = history.getVisits(boardId);
  const visitsAbove = boards.slice(1).flatMap((board) => history.getVisits(getElementId(board) ?? ''));
  const toForeignView = makeToForeignView(call);
  const familiarIds = getPersonEntries(getFamiliarBoards(call, boardId)).map(({ aclId }) => aclId);

  return {
    editors: people.map(({ _id: userId, email, refusedEmail }) => {
      const visit = visits.find((row) => row.userId === userId);
      const hasViewedParent = visitsAbove.some((row) => row.userId === userId && row.lastView);
      const times = { userId, lastEdit: visit?.lastEdit ?? 0, lastView: visit?.lastView ?? 0, hasViewedParent };
      return refusedEmail && refusedEmail === email ? { ...times, isUnreachable: true } : times;
    }),
    users: Object.fromEntries(
      people.map((person) => {
        const email = familiarIds.includes(person._id) && { email: getShownEmail(person, user._id) };
        return [person._id, { ...toForeignView(person), ...email }];
      }),
    ),
  };
}

/** Only for people who are on the list: newcomers are invited, with the checks of that. */
function readEditorChange(call: UserCall, isLeaving = false) {
  const boardId = (isLeaving ? requireShareableBoard(call, ACCESS_BITS.READ) : requireManagedBoard(call))._id;
  const person = requirePerson(call, call.params.userId);
  const entries = getPersonEntries(getGoverningBoards(call.elements.get, boardId));
  if (!entries.some(({ aclId }) => aclId === person._id)) throw badRequest('This board is not shared with that user.');
  return { boardId, person, actorId: call.user._id };
}

function giveFullAccess(call: UserCall) {
  giveAccess(call, readEditorChange(call), FULL_ACCESS);
  return {};
}

/** Anybody may remove themselves. */
function removeEditor(call: UserCall) {
  const isLeaving = call.params.userId === call.user._id;
  takeAccess(call, readEditorChange(call, isLeaving));
  return {};
}

function transferOwnership(call: UserCall) {
  const board = requireShareableBoard(call, ACCESS_BITS.OWNER);
  const heir = requirePerson(call, readText(call.body, 'userId'));
  if (!heir.isRegistered || !isFullAccess(getPermission(call.elements, { userId: heir._id }, board._id))) {
    throw forbidden('Only somebody with an account and full edit access can become the owner.');
  }
  if (heir.isLocked) throw forbidden('This account is locked, so it cannot own the board.');
  if (holdsTakenBoards(call, board._id, call.user._id, heir._id))
    throw forbidden(
      'This board holds some of theirs, but they have never worked on it. Ask them to take those back first.',
    );
  if (heir._id !== call.user._id) handOverBoard(call, board, call.user._id, heir._id);
  return {};
}

export const editorRoutes: Route[] = [
  { method: 'POST', path: getShareRoute(':boardId'), handle: share },
  { method: 'GET', path: getEditorsRoute(':boardId'), handle: getEditors },
  { method: 'PUT', path: getEditorRoute(':boardId', ':userId'), handle: giveFullAccess },
  { method: 'DELETE', path: getEditorRoute(':boardId', ':userId'), handle: removeEditor },
  { method: 'PUT', path: getOwnerRoute(':boardId'), handle: transferOwnership },
];
