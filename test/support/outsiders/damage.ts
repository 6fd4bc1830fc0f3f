import { difference, isEqual } from 'es-toolkit';
import type { Piece, Pieces } from './pieces.ts';
import type { Scene } from './scene.ts';

/** To lie on a board or in a list makes no difference: a board can become a list. */
const getPlace = ({ parentId, section = '' }: Piece) => [parentId, ['TRASH', 'DELETED'].includes(section) && section];

/** What Eve might do with which pieces, by their ids. */
type Rights = Record<'movable' | 'writable' | 'managed', ReadonlySet<string>>;

/** Whether Eve has done to others' things what she had no right to. */
export function createDamageCheck({ service, people, book, links, eve }: Scene, fault: (text: string) => void) {
  /** A board that is closed to Eve goes to its owner's home when she deletes what it lies in. */
  const isBroughtHome = ({ id, type, section, parentId }: Piece) =>
    type === 'BOARD' &&
    section === 'INBOX' &&
    people.some(({ userId, homeId }) => userId === book.getOwner(id) && homeId === parentId);

  /** What lies in a trash is deleted with its board, or goes into the one around that when it becomes a list. */
  function goesAlong({ section, parentId = '' }: Piece, now: Piece, after: Pieces) {
    const place = after.get(parentId);
    const isGone = now.section === 'DELETED' && place?.section === 'DELETED';
    return section === 'TRASH' && (isGone || (now.section === 'TRASH' && place?.type !== 'BOARD'));
  }

  function isInPlace(piece: Piece, before: Pieces, after: Pieces): boolean {
    const now = after.get(piece.id);
    const thread = piece.type === 'COMMENT' && before.get(piece.parentId ?? '');
    if (!now || (thread && !isInPlace(thread, before, after))) return false;
    return isBroughtHome(now) || goesAlong(piece, now, after) || isEqual(getPlace(piece), getPlace(now));
  }

  function checkPieces(before: Pieces, after: Pieces, { movable, writable }: Rights) {
    for (const [id, piece] of before) {
      const now = after.get(id);
      if (movable.has(id) || piece.words.length === 0) continue;
      if (!now || !isInPlace(piece, before, after)) fault(`Eve has moved ${id}`);
      else if (!writable.has(id) && difference(piece.words, now.words).length > 0) fault(`Eve has written in ${id}`);
    }
  }

  /** What she deletes together is deleted from where the outermost piece lay. */
  function checkDeletions(before: Pieces, after: Pieces) {
    const isGone = (id = '') => after.get(id)?.section === 'DELETED' && before.get(id)?.section !== 'DELETED';
    for (const id of [...before.keys()].filter(isGone)) {
      let placeId = after.get(id)?.parentId;
      while (isGone(placeId)) placeId = after.get(placeId ?? '')?.parentId;
      if (book.isUpToOthers(eve.userId, id, placeId)) fault(`Eve has deleted ${id} for good`);
    }
  }

  function checkReactions(before: Pieces, after: Pieces, sent: string) {
    const listOfOthers = ({ reactions }: Piece) => reactions.filter((reaction) => !reaction.startsWith(eve.userId));
    // What she makes anew may be a copy, which has the reactions to its original. A synced one shows those, also where
    // something else has been made into it.
    const all = [...before.values()].flatMap(listOfOthers);
    const isConversion = sent.includes('ELEMENT_CONVERT_TO_CLONE');
    for (const [id, now] of after) {
      const piece = before.get(id);
      if (!piece || (piece.section === 'DELETED' && piece.type !== now.type)) continue;
      const isSame = piece.type === now.type && !isConversion;
      if (difference(listOfOthers(now), all).length > 0) fault(`Eve has reacted for others to ${id}`);
      if (isSame && difference(listOfOthers(piece), now.reactions).length > 0)
        fault(`Eve has taken reactions from ${id}`);
    }
  }

  /** A board that goes home names those who were let in to it from above. */
  const listNamed = (pieces: Pieces, id = ''): string[] => {
    const { acl = {}, parentId } = pieces.get(id) ?? {};
    return [...Object.keys(acl), ...(parentId ? listNamed(pieces, parentId) : [])];
  };

  function checkPeople(before: Pieces, after: Pieces, { managed }: Rights) {
    for (const [id, { acl, type, parentId }] of before) {
      const now = after.get(id);
      if (type !== 'BOARD' || now?.type !== 'BOARD' || isEqual(acl, now.acl)) continue;
      const hasGoneHome = now.parentId !== parentId && isBroughtHome(now);
      if (hasGoneHome && difference(Object.keys(now.acl), listNamed(before, id)).length === 0) {
        book.adopt(id);
        continue;
      }
      const hasLeft = isEqual({ ...acl, [eve.userId]: 0 }, { ...now.acl, [eve.userId]: 0 }) && now.acl[eve.userId] <= 0;
      if (!managed.has(id) && !hasLeft) fault(`Eve has changed who may open ${id}`);
      book.adopt(id);
    }
    const getPassword = (id: string) => service.stores.permissions.getActive(id)?.passwordHash;
    for (const link of links.values()) if (managed.has(link.boardId)) link.isLocked = !!getPassword(link.id);
  }

  return (before: Pieces, after: Pieces, rights: Rights, sent: string) => {
    checkPieces(before, after, rights);
    checkDeletions(before, after);
    checkReactions(before, after, sent);
    checkPeople(before, after, rights);
  };
}
