import { omit, orderBy, partition, uniqBy } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { ELEMENT_DELETE } from '#common/elements/elementConstants.ts';
import { getDecidingEntries, getPersonEntries } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { canRead, isFullAccess, isOwner } from '#common/permissions/permissionUtil.ts';
import type { UserCall } from '../../http/route.ts';
import { bringHome } from '../elementChanges/bringHome.ts';
import { getOwnerId } from '../elementChanges/elementWrites.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { withdrawGoneSubjects } from '../notifications/goneSubjects.ts';
import { handOverBoard, holdsTakenBoards } from '../sharing/access.ts';
import { announceAcl } from '../sharing/announceAccess.ts';
import { getInnerBoards } from '../sharing/sharedBoard.ts';
import { addHomeAlias } from '../users/homeAliases.ts';
import type { StoredUser } from '../users/userStore.ts';

/** The user's root boards, and those that stand on somebody else's board. Every other one lies in one of these. */
const getOutermostBoards = ({ elements, user }: UserCall) =>
  elements
    .getBoardIdsNaming(user._id)
    .flatMap((id) => elements.get(id) ?? [])
    .filter(
      ({ acl, location }) =>
        isOwner(acl?.[user._id]) && (!location || getOwnerId(elements, location.parentId) !== user._id),
    );

/**
 * One of those who can edit the board: the owner of the board around it, else whoever changed it last. A locked account
 * comes into it only when there is no other, and so does somebody whose own boards others have brought there.
 */
function findHeirId(call: UserCall, { _id, location }: StoredElement) {
  const { elements, users, history, user } = call;
  const editors = getPersonEntries(getGoverningBoards(elements.get, _id))
    .filter(({ aclId, value }) => aclId !== user._id && isFullAccess(value))
    .flatMap(({ aclId }) => users.get(aclId) ?? [])
    .filter(({ isRegistered }) => isRegistered);
  const [lockedEditors, openEditors] = partition(editors, ({ isLocked }) => isLocked === true);
  const ownerAroundId = location && getOwnerId(elements, location.parentId);
  const visits = history.getVisits(_id);
  const getLastEdit = (editor: StoredUser) => visits.find(({ userId }) => userId === editor._id)?.lastEdit ?? 0;
  const isOwnerAround = (editor: StoredUser) => Number(editor._id === ownerAroundId);
  const heirs = orderBy(
    openEditors.length > 0 ? openEditors : lockedEditors,
    [isOwnerAround, getLastEdit],
    ['desc', 'desc'],
  );
  return (heirs.find((heir) => !holdsTakenBoards(call, _id, user._id, heir._id)) ?? heirs[0])?._id;
}

const moveHome = (call: UserCall, board: StoredElement, ownerId: string, isInherited: boolean) =>
  bringHome({ ...call, presence: call.publisher, publish: call.publisher.publish }, board, ownerId, isInherited);

function passOn(call: UserCall, { _id, location }: StoredElement) {
  const { elements, user } = call;
  const board = elements.get(_id);
  if (!board || !location) return;

  const isOwn = getOwnerId(elements, _id) === user._id;
  const ownerId = isOwn ? findHeirId(call, board) : getOwnerId(elements, _id);
  if (!ownerId) return;
  if (isOwn) handOverBoard(call, board, user._id, ownerId);
  if (getOwnerId(elements, location.parentId) === user._id) moveHome(call, elements.get(_id) ?? board, ownerId, isOwn);
}

/** The user's own boards in it, and those of others, which may lie in a trash. */
function getBoardsInside({ elements, user }: UserCall, boardId: string) {
  const others = elements.getBoardsWithin([boardId]).filter(({ _id }) => getOwnerId(elements, _id) !== user._id);
  return uniqBy([...getInnerBoards(elements, boardId), ...others], ({ _id }) => _id);
}

/** Each board comes before those inside it. */
const getBoardsToLeave = (call: UserCall) =>
  getOutermostBoards(call)
    .filter((board) => !isDeleted(board))
    .flatMap((outer) => [outer, ...getBoardsInside(call, outer._id)]);

const isSeenByOthers = ({ elements, user }: UserCall, boardId: string) =>
  getDecidingEntries(getGoverningBoards(elements.get, boardId)).some(
    ({ aclId, value }) => aclId !== user._id && canRead(value),
  );

/**
 * For a user who is away, but may come back. Boards that others can edit become theirs, and whatever moves to its new
 * owner's home leaves a shortcut.
 */
export function handOverBoards(call: UserCall) {
  const { elements, users, user } = call;
  for (const { _id } of getBoardsToLeave(call)) {
    const board = elements.get(_id);
    if (!board?.location || getOwnerId(elements, _id) !== user._id) continue;
    const heirId = findHeirId(call, board);
    if (!heirId || users.get(heirId)?.isLocked) continue;

    handOverBoard(call, board, user._id, heirId);
    const { parentId } = board.location;
    // Others may know the board only from where it stands.
    if (getOwnerId(elements, parentId) !== user._id || isSeenByOthers(call, parentId)) continue;
    moveHome(call, elements.get(_id) ?? board, heirId, true);
    addHomeAlias(call, user, { linkTo: _id });
  }
}

/** Nobody can open the boards from now on. What lies in them goes little by little. */
function closeForGood(call: UserCall, boardIds: string[]) {
  const { elements, chores, publisher, user } = call;
  chores.noteErasure(boardIds, user._id);
  chores.noteClones(boardIds);

  const closed = elements.getBoardsWithin(boardIds);
  for (const board of closed) {
    const { _id: id, elementType, location } = board;
    publisher.publish([id], { type: ELEMENT_DELETE, id, elementType, timestamp: Date.now() });
    elements.save({
      ...omit(board, ['acl', 'content']),
      location: location && { ...location, section: BoardSection.DELETED },
    });
  }
  const idsAround = closed.flatMap(({ _id }) => elements.getRow(_id)?.boardId ?? []);
  const closedIds = closed.map(({ _id }) => _id);
  withdrawGoneSubjects(call, [{ boardIds: [...idsAround, ...closedIds], subjectIds: closedIds }]);
}

/** For a user who goes for good. Boards that others can edit become theirs, and the rest is erased. */
export function leaveAllBoards(call: UserCall) {
  const { elements, user } = call;
  for (const board of getBoardsToLeave(call)) passOn(call, board);

  closeForGood(
    call,
    getOutermostBoards(call).map(({ _id }) => _id),
  );
  for (const id of elements.getBoardIdsNaming(user._id)) {
    const board = elements.get(id);
    if (board) elements.save({ ...board, acl: omit(board.acl ?? {}, [user._id]) });
    announceAcl(call, id);
  }
}
