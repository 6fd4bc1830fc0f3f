import { memoize, uniq } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLostInTrash } from '#common/elements/utils/elementTrashUtils.ts';
import { isBoard, isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards, isEditorByName, type PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { getPath } from '../elementStore/elementPath.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { getPermission, resolveUpToOthersTrash } from '../permissions/rights.ts';
import { bringHome } from './bringHome.ts';
import type { ChangeContext } from './elementChecks.ts';
import { getContainingBoardId, getDescendants, getOwnerId, isOthersShared, saveEdited } from './elementWrites.ts';

/** So many elements are deleted in far less than the time for which others may wait. */
const PART_SIZE = 20;

export const inSection = (element: StoredElement, section: BoardSection): StoredElement => ({
  ...element,
  location: element.location && { ...element.location, section },
});

/** The people who may change the element where it lies: by an entry of their own, or by a link through which they have come. */
function getEditors({ elements: { get }, history, permissions }: ChangeContext, id: ElementId) {
  const boards = getGoverningBoards(get, id);
  const isEditor = (holder: PermissionHolder) => canSave(resolveUpToOthersTrash(get, id, holder));
  // Thousands can have come by a link to read.
  const findEditingLink = memoize((permissionId: string) => {
    const link = permissions.getActive(permissionId);
    return link && isEditor({ links: [link] }) ? link : undefined;
  });
  const people = getPersonEntries(boards).map(({ aclId: userId }): PermissionHolder => ({ userId }));
  const visitors = boards
    .flatMap((board) => history.getVisits(getElementId(board) ?? ''))
    .flatMap(({ userId, permissionId }): PermissionHolder[] => {
      const link = permissionId ? findEditingLink(permissionId) : undefined;
      return link ? [{ userId, links: [link] }] : [];
    });
  const editors = [...people, ...visitors].filter(isEditor);
  return uniq(editors.map(({ userId }) => userId));
}

/** Where the element lay when it was deleted, and who could change it. */
export function getDeletion({ db }: Pick<ChangeContext, 'db'>, id: ElementId) {
  const deletion = db.get<{ section: BoardSection; editors: string | null }>(
    'SELECT section, editors FROM deletions WHERE element_id = ?',
    id,
  );
  return { section: deletion?.section, editors: JSON.parse(deletion?.editors ?? '[]') as string[] };
}

/**
 * Whether the holder could change the element when it was deleted, and what it lay in, and has not been removed since. Whoever
 * has come to its board after that learns nothing of what had gone before.
 */
export const couldEdit = (
  { db, elements, session, holder }: Pick<ChangeContext, 'db' | 'elements' | 'session' | 'holder'>,
  id: ElementId,
) =>
  getPath(elements, id).every(
    (each) => elements.getRow(each)?.state !== 'DELETED' || getDeletion({ db }, each).editors.includes(session.userId),
  ) && canSave(getPermission(elements, holder, id));

/**
 * What others have made, or let people into, is not for whoever edits its board by a link alone to delete for good, unless no
 * trash would show it. What somebody who only comments may take away is told by `mayTakeAway`.
 */
export function isUpToOthers(context: ChangeContext, element: StoredElement) {
  const { editLog, elements, holder, session } = context;
  if (isLostInTrash(element)) return false;
  const boardId = getContainingBoardId(elements, element._id);
  const isByLink =
    canSave(getPermission(elements, holder, boardId)) && !isEditorByName(elements.get, boardId, session.userId);
  return isOthersShared(context, element) || (isByLink && editLog.getWorkInside(element._id, session).length > 0);
}

/** For what lies in something that the sender may delete. */
export const mayDelete = (context: Pick<ChangeContext, 'elements' | 'holder'>, each: StoredElement) =>
  !isBoard(each) ||
  (canSave(getPermission(context.elements, context.holder, each._id)) && !isOthersShared(context, each));

/** Boards that the sender may not delete by themselves go to their owner's home, and only without one along with the rest. */
function spareBoards(context: ChangeContext, { _id }: StoredElement) {
  const { elements } = context;
  const kept = elements.getBoardsWithin([_id]).filter((board) => board._id !== _id && !mayDelete(context, board));
  const keptIds = new Set(kept.map((board) => board._id));
  const liesInAnother = (board: StoredElement) =>
    getPath(elements, board._id).some((id) => id !== board._id && keptIds.has(id));
  for (const board of kept.filter((each) => !liesInAnother(each)))
    bringHome(context, board, getOwnerId(elements, board._id));
}

/** Remembers what went with the element, from where, and who could change it. Takes parents first. */
function markDeleted(context: ChangeContext, id: ElementId, deleted: StoredElement[]) {
  const { db, elements } = context;
  const isInTrash = (each: StoredElement) => !isBoard(each) && elements.getRow(each._id)?.state === 'TRASHED';
  // What lies on one board is open to the same people, but for its trash.
  const getEditorsOf = memoize((each: StoredElement) => JSON.stringify(getEditors(context, each._id)), {
    getCacheKey: (each) =>
      isInTrash(each)
        ? `${each.location?.parentId} ${each.location?.position?.addedBy}`
        : (elements.getNearestBoardId(each._id) ?? each._id),
  });
  for (const each of deleted) {
    const { _id, location } = each;
    if (!location) continue;
    db.run(
      'INSERT OR REPLACE INTO deletions (element_id, deleted_with, section, editors) VALUES (?, ?, ?, ?)',
      _id,
      _id === id ? null : id,
      location.section,
      getEditorsOf(each),
    );
  }

  // Children first: the store refiles what lies in an element whenever that element's state changes.
  for (const each of deleted.toReversed()) saveEdited(context, inSection(each, BoardSection.DELETED));
  return deleted;
}

function prepareDeletion(context: ChangeContext, element: StoredElement) {
  if (isContainerType(element)) spareBoards(context, element);
  // What went with an earlier deletion and has not come back does not belong to this one.
  context.db.run('UPDATE deletions SET deleted_with = NULL WHERE deleted_with = ?', element._id);
}

/** Marks the element and what lies in it as deleted, and answers them all. */
export function deleteWithContents(context: ChangeContext, element: StoredElement): StoredElement[] {
  prepareDeletion(context, element);
  return markDeleted(context, element._id, [element, ...getDescendants(context.elements, element._id)]);
}

/** The element with what lies in it, but for what lies on boards. */
const listOffBoards = (elements: ElementStore, element: StoredElement): StoredElement[] => {
  const children = isBoard(element) ? [] : elements.getChildren(element._id).filter((child) => !isDeleted(child));
  return [element, ...children.flatMap((child) => listOffBoards(elements, child))];
};

/**
 * The same without what lies on boards, which can be any number of elements: `deletePart` deletes those. The boards go
 * first, so that nobody can bring them back without what lay on them.
 */
export function deleteOffBoards(context: ChangeContext, element: StoredElement): StoredElement[] {
  prepareDeletion(context, element);
  return markDeleted(context, element._id, listOffBoards(context.elements, element));
}

/** Deletes some of what lies on a board that has gone with the element. Answers nothing once there is no more. */
export function deletePart(context: ChangeContext, id: ElementId, boardId: ElementId): StoredElement[] {
  const { elements } = context;
  const part = elements.getSomeChildren(boardId, PART_SIZE).flatMap((each) => listOffBoards(elements, each));
  return markDeleted(context, id, part);
}

/** How much was deleted together with the element. A trash is emptied in portions, and can have held any number. */
export const countDeletedWith = ({ db }: Pick<ChangeContext, 'db'>, id: ElementId) =>
  db.get<{ count: number }>('SELECT count(*) AS count FROM deletions WHERE deleted_with = ?', id)?.count ?? 0;

/** Brings back what was deleted together with the element, parents first; not what had been deleted before. */
export function restoreContents(context: ChangeContext, id: ElementId): StoredElement[] {
  const rows = context.db.all<{ id: ElementId; section: BoardSection }>(
    'SELECT element_id AS id, section FROM deletions WHERE deleted_with = ? ORDER BY rowid',
    id,
  );
  context.db.run('DELETE FROM deletions WHERE deleted_with = ?', id);

  return rows.flatMap((row) => {
    const element = context.elements.get(row.id);
    const parent = element?.location && context.elements.get(getBoardIdFromTrashId(element.location.parentId));
    const mayHoldIt = parent && (isContainerType(parent) || row.section === BoardSection.ATTACHED);
    const isRestorable = element && isDeleted(element) && mayHoldIt && !isDeleted(parent);
    return isRestorable ? saveEdited(context, inSection(element, row.section)) : [];
  });
}
