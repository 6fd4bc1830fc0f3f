import { difference, uniq } from 'es-toolkit';
import type { Piece, Pieces } from './pieces.ts';

// Who may do what by the rules as people know them, noted by hand as boards are shared and closed. It asks nothing of the
// service but what lies where.

export const ROLES = { blocked: -1, none: 0, reader: 1, commenter: 2, editor: 3 } as const;
export type Role = (typeof ROLES)[keyof typeof ROLES];

/** Somebody with an account or without one, and the links that they know. */
export type Holder = { userId?: string; links: Iterable<string> };

const FEEDBACK = ['COMMENT_THREAD', 'ANNOTATION', 'COMMENT'];
/** No trash lists these, so they can only be deleted for good. */
const UNLISTED = ['TASK', 'LINE'];

type Entry = { ownerId?: string; roles: Map<string, Role> };

export function createAccessBook(people: readonly Holder[]) {
  let pieces: Pieces = new Map();
  const boards = new Map<string, Entry>();
  /** Who answers for each synced copy. */
  const vouchers = new Map<string, string>();
  /** Who could edit each deleted piece at its end. */
  const lastEditors = new Map<string, Set<string | undefined>>();
  /** Who has written in each piece, there and not in what it was copied from. */
  const writers = new Map<string, Set<string>>();
  /** What each board has ever lain in. */
  const placesOnce = new Map<string, ReadonlySet<string>>();
  /** The boards that somebody has just brought back to where they had been. */
  let returned = new Set<string>();
  let copies = new Map<string, Piece[]>();

  /** The piece and all that it lies in. */
  function getPath(id: string | undefined) {
    const path = new Set<Piece>();
    for (let piece = pieces.get(id ?? ''); piece && !path.has(piece); piece = pieces.get(piece.parentId ?? ''))
      path.add(piece);
    return [...path];
  }

  const getBoardId = (id: string | undefined) => getPath(id).find(({ type }) => type === 'BOARD')?.id;

  const getOwner = (id: string | undefined) => getPath(id).flatMap((piece) => boards.get(piece.id)?.ownerId ?? [])[0];

  /** Whether its owner has let the person in by name, there or on a board around it, for that much. */
  function isNamed(userId: string | undefined, id: string | undefined, role: Role) {
    if (!userId) return false;
    const around = getPath(id).filter((piece) => boards.has(piece.id));
    const getNamedRole = (piece: Piece) => boards.get(piece.id)?.roles.get(userId);
    const isEnough = (piece: Piece) => (getNamedRole(piece) ?? ROLES.none) >= role;
    const deciding = around.find((piece) => getNamedRole(piece) !== undefined);
    return (
      !!deciding && isEnough(deciding) && around.some((piece) => isEnough(piece) && getOwner(piece.id) === getOwner(id))
    );
  }

  /** Such people decide who comes in, and see all of the trash. Who edits by the link alone does not. */
  const isEditorByName = (userId: string | undefined, id: string | undefined) => isNamed(userId, id, ROLES.editor);

  /** The nearest entry decides. A trash is for those who could take its contents out again. */
  function getRoleBy(key: string, userId: string | undefined, id: string, isTrashOpen: boolean): Role {
    const left: Piece[] = [];
    for (const piece of getPath(id)) {
      const role = boards.get(piece.id)?.roles.get(key);
      if (role !== undefined) return role <= ROLES.none || left.every((each) => reaches(role, userId, each)) ? role : 0;
      if (piece.section === 'DELETED' || (piece.section === 'TRASH' && !isTrashOpen)) left.push(piece);
    }
    return ROLES.none;
  }

  function reaches(role: Role, userId: string | undefined, { id, type, section, parentId, thrownAwayBy }: Piece) {
    if (section === 'DELETED') return role === ROLES.editor && !!lastEditors.get(id)?.has(userId);
    if (role === ROLES.commenter) return FEEDBACK.includes(type);
    return role === ROLES.editor && ((!!userId && thrownAwayBy === userId) || isEditorByName(userId, parentId));
  }

  function getRole({ userId, links }: Holder, id: string, isTrashOpen = false): Role {
    const named = userId ? getRoleBy(userId, userId, id, isTrashOpen) : ROLES.none;
    if (named === ROLES.blocked) return named;
    const roles = [...links].map((link) => getRoleBy(link, userId, id, isTrashOpen));
    return Math.max(named, ...roles) as Role;
  }

  /** A synced copy is worth as much as the right of whoever answers for it, and goes on when its original is thrown away. */
  function isVouchedFor({ id, originalId = '' }: Piece) {
    const mayEditOriginal = (userId?: string) => getRole({ userId, links: [] }, originalId, true) === ROLES.editor;
    if (mayEditOriginal(vouchers.get(id))) return true;
    // The owner of its board stands in for them, where nobody else comes to read the original by it.
    const canRead = (holder: Holder, each: string) => getRole(holder, each, true) >= ROLES.reader;
    return mayEditOriginal(getOwner(id)) && people.every((each) => !canRead(each, id) || canRead(each, originalId));
  }

  const getCopies = (id: string) => (copies.get(id) ?? []).filter(isVouchedFor);

  const mayRead = (holder: Holder, id: string) =>
    [id, ...getCopies(id).map((copy) => copy.id)].some((each) => getRole(holder, each) >= ROLES.reader);

  const mayChange = (holder: Holder, id: string) =>
    [id, ...getCopies(id).map((copy) => copy.id)].some((each) => getRole(holder, each) === ROLES.editor);

  /** Who may edit a board has no say over the one that it stands on. */
  function mayMove(holder: Holder, id: string) {
    const { type, parentId } = pieces.get(id) ?? {};
    const isHeld = type === 'BOARD' && !!parentId && getRole(holder, parentId) !== ROLES.editor;
    return mayChange(holder, id) && !isHeld;
  }

  /**
   * Somebody who is writing may not have heard yet that it was thrown away. What they write then goes into the trash, too,
   * though they cannot look into that.
   */
  const mayWrite = (holder: Holder, id: string) => mayChange(holder, id) || getRole(holder, id, true) === ROLES.editor;

  /** Whether it lies neither in a trash nor in anything deleted. */
  const isInUse = (id: string) => getPath(id).every(({ section }) => section !== 'TRASH' && section !== 'DELETED');

  return {
    getRole,
    getOwner,
    isInUse,
    getBoardId,
    isEditorByName,
    mayRead,
    mayChange,
    mayMove,
    mayWrite,

    listReadable: (holder: Holder) =>
      uniq([...pieces.values()].flatMap(({ words, id }) => (words.length > 0 && mayRead(holder, id) ? words : []))),

    /** The words on boards that have just come back: who was let in there meanwhile finds them, too. */
    listReturned: () =>
      [...pieces.values()].flatMap(({ id, words }) => (returned.has(getBoardId(id) ?? '') ? words : [])),

    listNaming: (userId: string) => [...boards].flatMap(([id, { roles }]) => ((roles.get(userId) ?? 0) > 0 ? id : [])),
    setRole: (boardId: string, key: string, role: Role) => void boards.get(boardId)?.roles.set(key, role),
    endEntry: (boardId: string, key: string) => void boards.get(boardId)?.roles.delete(key),

    /** The boards inside go along, except for those that are closed to the heir. */
    handOver(boardId: string, heirId: string) {
      const formerId = getOwner(boardId);
      const isOnTheWay = ({ section }: Piece) => section === 'TRASH' || section === 'DELETED';
      const inner = [...pieces.values()].filter(({ id, type }) => {
        const path = getPath(id);
        const end = path.findIndex((piece) => piece.id === boardId);
        return (
          type === 'BOARD' && end > 0 && !path.slice(0, end).some(isOnTheWay) && boards.get(id)?.ownerId === formerId
        );
      });
      const open = inner.filter(({ id }) => getRole({ userId: heirId, links: [] }, id) !== ROLES.blocked);
      for (const id of [boardId, ...open.map((piece) => piece.id)]) {
        const entry = boards.get(id);
        if (!entry) continue;
        if (id !== boardId) entry.roles.delete(formerId ?? '');
        entry.roles.set(heirId, ROLES.editor);
        entry.ownerId = heirId;
      }
    },

    /** Takes what somebody has changed about the people of a board as it is. */
    adopt(boardId: string) {
      const roles = Object.entries(pieces.get(boardId)?.acl ?? {}).map(([key, value]) => [key, toRole(value)] as const);
      const ownerId = Object.entries(pieces.get(boardId)?.acl ?? {}).find(([, value]) => value > 0 && value & 16)?.[0];
      boards.set(boardId, { ownerId, roles: new Map(roles) });
    },

    /** Whether the person has been let in by name to a board on whose list the other stands, if only as one who was removed. */
    isAcquainted: (userId: string, otherId: string) =>
      [...boards.keys()].some(
        (id) =>
          isNamed(userId, id, ROLES.reader) &&
          getPath(id).some((piece) => boards.get(piece.id)?.roles.has(otherId) && getOwner(piece.id) === getOwner(id)),
      ),

    /** Whether the other owns a board on which the person is at home or invited, or stands on its list. */
    isListedFor: (userId: string, otherId: string, isOnList: boolean) =>
      [...boards.keys()].some(
        (id) =>
          getRole({ userId, links: [] }, id) >= ROLES.reader &&
          (getOwner(id) === otherId ||
            (isOnList && getPath(id).some((piece) => boards.get(piece.id)?.roles.has(otherId)))),
      ),

    /**
     * Whether it is for others to delete the piece for good from that place: they have written in it, and the person holds the
     * place by a link alone, or it is a board into which they have let somebody.
     */
    isUpToOthers(userId: string, id: string, placeId: string | undefined) {
      const { type = '' } = pieces.get(id) ?? {};
      const isShared = [...(boards.get(id)?.roles ?? [])].some(
        ([key, role]) => role > ROLES.none && key !== getOwner(id),
      );
      if (isShared && !isEditorByName(userId, id)) return true;
      const isOthers = [...(writers.get(id) ?? [])].some((writer) => writer !== userId);
      return isOthers && !UNLISTED.includes(type) && !isEditorByName(userId, placeId);
    },

    /** Notes what lies where after something that one of them has done. */
    note(now: Pieces, actorId: string | undefined) {
      const before = pieces;
      const ended = [...now.values()].filter((p) => p.section === 'DELETED' && before.get(p.id)?.section !== 'DELETED');
      for (const { id } of ended) {
        const editors = people.filter((holder) => mayChange(holder, id)).map(({ userId }) => userId);
        lastEditors.set(id, new Set(before.has(id) ? editors : [actorId]));
      }
      for (const { id, type, words } of actorId ? now.values() : []) {
        const former = before.get(id);
        const isWritten = (!former || former.type === type) && difference(words, former?.words ?? []).length > 0;
        if (isWritten && actorId) writers.set(id, (writers.get(id) ?? new Set()).add(actorId));
      }
      const listPlaces = (id: string) => getPath(id).map((piece) => piece.id);
      const formerPlaces = new Map([...boards.keys()].map((id) => [id, listPlaces(id)]));
      const formerOwners = new Map([...now.values()].map(({ id }) => [id, getOwner(id)]));

      pieces = now;
      copies = Map.groupBy(
        [...now.values()].filter(({ originalId }) => originalId),
        ({ originalId = '' }) => originalId,
      );
      for (const { id, type, parentId } of now.values()) {
        if (type !== 'BOARD') boards.delete(id);
        else if (!boards.has(id)) {
          // A new board belongs to the owner of the one around it, whoever makes it.
          const ownerId = getOwner(parentId) ?? actorId;
          boards.set(id, { ownerId, roles: new Map(ownerId ? [[ownerId, ROLES.editor]] : []) });
        }
      }
      returned = new Set();
      for (const id of boards.keys()) {
        const once = placesOnce.get(id);
        if (difference(listPlaces(id), formerPlaces.get(id) ?? []).some((place) => once?.has(place))) returned.add(id);
        placesOnce.set(id, new Set([...(once ?? []), ...listPlaces(id)]));
      }
      for (const { id, originalId } of now.values()) {
        const isTaken = before.get(id)?.originalId === undefined || formerOwners.get(id) !== getOwner(id);
        if (!originalId || !isTaken || !actorId) continue;
        if (getRole(people.find(({ userId }) => userId === actorId) ?? { links: [] }, originalId) === ROLES.editor)
          vouchers.set(id, actorId);
        else vouchers.delete(id);
      }
    },
  };
}

export type AccessBook = ReturnType<typeof createAccessBook>;

export function toRole(value: number): Role {
  if (value < 0) return ROLES.blocked;
  if (value & 4) return ROLES.editor;
  if (value & 8) return ROLES.commenter;
  return value & 1 ? ROLES.reader : ROLES.none;
}
