import { memoize } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_FORCE_LOAD,
  ELEMENT_UPDATE_ACL,
} from '#common/elements/elementConstants.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias } from '#common/elements/utils/elementTypeUtils.ts';
import { ACCESS_BITS, PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { getGoverningBoards, isEditorByName, resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canRead, isBlocked, isOwner } from '#common/permissions/permissionUtil.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { forbidden } from '../../http/refusals.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { bringHome } from '../elementChanges/bringHome.ts';
import { getContainingBoardId, getOwnerId } from '../elementChanges/elementWrites.ts';
import { parseElement, type StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { IN_ANY_STATE } from '../elementStore/frame.ts';
import { getPermission } from '../permissions/rights.ts';
import { addHomeAlias } from '../users/homeAliases.ts';
import type { StoredUser } from '../users/userStore.ts';
import { announceAcl, turnAwayFormerReaders } from './announceAccess.ts';
import { getInnerBoards } from './sharedBoard.ts';

const { FULL_ACCESS, OWNER } = PERMISSION_VALUES;

/** `actorId` is the user who makes the change. */
type AccessChange = { boardId: string; person: StoredUser; actorId: string };

function setEntry(elements: ElementStore, boardId: string, userId: string, value: number) {
  const board = elements.get(boardId);
  if (board) elements.save({ ...board, acl: { ...board.acl, [userId]: value } });
}

/** Lets a person in, blocked or not, and shows them the way. It never lowers what they hold. */
export function giveAccess(context: ServiceContext, { boardId, person, actorId }: AccessChange, value: number) {
  const { db, elements, publisher } = context;
  if (getOwnerId(elements, boardId) === person._id) return;

  const held = getPermission(elements, { userId: person._id }, boardId);
  const alias = db.transaction(() => {
    setEntry(elements, boardId, person._id, isBlocked(held) ? value : value | (held & FULL_ACCESS));
    context.chores.noteClonesWithin(boardId);
    return addHomeAlias(context, person, { linkTo: boardId });
  });

  const channels = [getPersonalUserChannel(person._id)];
  announceAcl(context, boardId);
  if (!canRead(held)) {
    context.activity.emit('activity', { kind: 'SHARE', boardId, personId: person._id, actorId });
    // The person's windows may remember the board as refused.
    publisher.publish(channels, { type: ELEMENT_FORCE_LOAD, id: boardId });
  }
  if (alias) {
    const { _id: id, ...fields } = alias;
    publisher.publish(channels, { type: ELEMENT_CREATE, id, ...fields, timestamp: Date.now() });
  }
  void context.chores.workOff(context);
}

/** But for those that hold something, such as comments of the person's own. */
function deleteHomeAliases(elements: ElementStore, { boardId, person }: AccessChange) {
  const rootIds = [person.rootBoardId, person.sharedRootId];
  const aliases = elements
    .getRowsLinkingTo(boardId)
    .filter((row) => isAlias(row.elementType) && row.state !== 'DELETED' && rootIds.includes(row.boardId ?? ''))
    .filter((row) => elements.getSomeChildren(row.id, 1).length === 0)
    .map(parseElement);

  for (const { location, ...alias } of aliases) {
    if (location) elements.save({ ...alias, location: { ...location, section: BoardSection.DELETED } });
  }
  return aliases;
}

function isBlockedAbove(elements: ElementStore, { boardId, person }: AccessChange) {
  const [, outerBoard] = getGoverningBoards(elements.get, boardId);
  return isBlocked(resolvePermission(elements.get, getElementId(outerBoard), { userId: person._id }));
}

/** A board goes home from the boards of somebody who has lost it, and could neither see it there nor take it away. */
function leaveHost(context: ServiceContext, { boardId, person }: AccessChange) {
  const { elements, publisher } = context;
  const board = elements.get(boardId);
  if (!board?.location || getOwnerId(elements, board.location.parentId) !== person._id) return;

  const { publish } = publisher;
  const formerId = getContainingBoardId(elements, boardId);
  if (bringHome({ ...context, presence: publisher, publish }, board, getOwnerId(elements, boardId)))
    publish([formerId], { type: ELEMENT_FORCE_LOAD, id: formerId });
}

/**
 * Blocks a person, whom a link would let in again. Who leaves of their own accord is not blocked, but holds nothing:
 * without an entry they would keep what a board above gives. A block above counts again, as it did before they came.
 */
export function takeAccess(context: ServiceContext, change: AccessChange) {
  const { db, elements, chores, publisher } = context;
  const { boardId, person, actorId } = change;
  const isLeaving = actorId === person._id && !isBlockedAbove(elements, change);
  const value = isLeaving ? 0 : ACCESS_BITS.BLOCKED;
  if (getOwnerId(elements, boardId) === person._id) throw forbidden('The owner cannot be removed from a board.');

  const couldRead = canRead(getPermission(elements, { userId: person._id }, boardId));
  const aliases = db.transaction(() => {
    setEntry(elements, boardId, person._id, value);
    leaveHost(context, change);
    chores.noteClones([boardId]);
    return deleteHomeAliases(elements, change);
  });

  const channels = [getPersonalUserChannel(person._id)];
  const acl = { [person._id]: value };
  announceAcl(context, boardId);
  publisher.publish(channels, { type: ELEMENT_UPDATE_ACL, id: boardId, acl, timestamp: Date.now() });
  for (const { _id: id, elementType, location } of aliases) {
    publisher.publish(channels, { type: ELEMENT_DELETE, id, elementType, location, timestamp: Date.now() });
  }
  turnAwayFormerReaders(context, boardId);
  void chores.workOff(context);
  if (couldRead) context.activity.emit('activity', { kind: 'UNSHARE', boardId, personId: person._id, actorId });
}

/**
 * Whether the board holds some of the heir's own, over which the giver and its other editors would get a say, though the
 * heir has never worked where they lie: somebody else has brought them. Deleted ones count, since an undo brings them back.
 */
export function holdsTakenBoards(
  { elements, history }: Pick<ServiceContext, 'elements' | 'history'>,
  boardId: string,
  giverId: string,
  heirId: string,
) {
  const hasWorkedOn = memoize((id: string) =>
    history.getVisits(id).some(({ userId, lastEdit }) => userId === heirId && lastEdit),
  );
  const isTaken = (id: string) =>
    getOwnerId(elements, id) === heirId &&
    !isEditorByName(elements.get, id, giverId) &&
    !hasWorkedOn(getContainingBoardId(elements, id));
  return !hasWorkedOn(boardId) && elements.getBoardIdsWithin(boardId, IN_ANY_STATE).some(isTaken);
}

/** The boards inside go along: each names its owner, who could otherwise never be removed from them. */
export function handOverBoard(context: ServiceContext, board: StoredElement, ownerId: string, heirId: string) {
  const { db, elements } = context;
  const goesAlong = ({ _id, acl }: StoredElement) =>
    isOwner(acl?.[ownerId]) && !isBlocked(getPermission(elements, { userId: heirId }, _id));
  const innerBoards = getInnerBoards(elements, board._id).filter(goesAlong);

  db.transaction(() => {
    elements.save({ ...board, acl: { ...board.acl, [ownerId]: FULL_ACCESS, [heirId]: OWNER } });
    for (const inner of innerBoards) {
      const { [ownerId]: _formerOwner, ...others } = inner.acl ?? {};
      elements.save({ ...inner, acl: { ...others, [heirId]: OWNER } });
    }
  });
  for (const { _id } of [board, ...innerBoards]) announceAcl(context, _id);
}
