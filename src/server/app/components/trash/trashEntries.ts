import { memoize } from 'es-toolkit';
import type { ElementId } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { isEditorByName } from '#common/permissions/permissionResolver.ts';
import type { UserCall } from '../../http/route.ts';
import { getPermission } from '../permissions/rights.ts';

export type TrashEntry = { id: ElementId; elementType: ElementType; boardId: ElementId; addedDate: number };

export type TrashAsker = Pick<UserCall, 'db' | 'elements' | 'holder'> & { user: { _id: string } };
export type TrashOwner = 'own' | 'others';

const SELECT_ENTRIES = `SELECT elements.id, element_type AS elementType, elements.board_id AS boardId, trashed_at AS addedDate`;
const IS_ENTRY = `state = 'TRASHED' AND trashed_at IS NOT NULL`;
const IN_ORDER = 'ORDER BY addedDate DESC, elements.id';

const QUERIES: Record<TrashOwner, string> = {
  own: `${SELECT_ENTRIES} FROM element_facts JOIN elements ON id = element_id
        WHERE ${IS_ENTRY} AND trashed_by = ?1 ${IN_ORDER}`,
  // Begins with the boards that the user has been given, since all other people's trashes together can be any size.
  others: `WITH RECURSIVE given (board_id) AS (
             SELECT board_id FROM acl_entries WHERE value > 0 AND acl_id = ?1
             UNION SELECT elements.id FROM given JOIN elements USING (board_id)
             WHERE element_type = 'BOARD' AND state != 'DELETED')
           ${SELECT_ENTRIES} FROM given CROSS JOIN elements USING (board_id) CROSS JOIN element_facts ON id = element_id
           WHERE ${IS_ENTRY} AND trashed_by IS NOT ?1 ${IN_ORDER}`,
};

const mayRemove = ({ id, elementType, boardId }: TrashEntry, permissionOn: (id: ElementId) => number) =>
  validateElementTypeSavePermission(permissionOn(boardId), elementType) &&
  (!isBoard(elementType) || validateElementTypeSavePermission(permissionOn(id), elementType));

/**
 * What the user has put into the trash of boards that they may still change, or what everybody else has where the user
 * is an editor by name. Newest first.
 */
export function getTrashEntries({ db, elements, holder, user }: TrashAsker, whose: TrashOwner): TrashEntry[] {
  const permissionOn = memoize((id: ElementId) => getPermission(elements, holder, id));
  const isEditor = memoize((id: ElementId) => isEditorByName(elements.get, id, user._id));
  return db
    .all<TrashEntry>(QUERIES[whose], user._id)
    .filter((entry) => mayRemove(entry, permissionOn) && (whose === 'own' || isEditor(entry.boardId)));
}

/** Whether the user may still delete it for good from where it lay when the entry was read. */
export function isStillInTrash({ elements, holder }: UserCall, entry: TrashEntry) {
  const { id, boardId, addedDate } = entry;
  const element = elements.get(id);
  const isUnmoved = elements.getRow(id)?.boardId === boardId && (getPosition(element)?.addedDate ?? 0) === addedDate;
  return (
    isElementInTrashSection(element) && isUnmoved && mayRemove(entry, (each) => getPermission(elements, holder, each))
  );
}

/** The next page is asked for by a time, so a page never ends among elements that were trashed together. */
export function cutPage(entries: TrashEntry[], size: number) {
  const earliest = entries[size - 1]?.addedDate ?? -Infinity;
  return entries.filter(({ addedDate }) => addedDate >= earliest);
}
