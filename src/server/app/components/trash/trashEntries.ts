import { memoize } from 'es-toolkit';
import type { ElementId } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import type { UserCall } from '../../http/route.ts';
import { getPermission } from '../permissions/rights.ts';

export type TrashEntry = { id: ElementId; elementType: ElementType; boardId: ElementId; addedDate: number };

export type TrashAsker = Pick<UserCall, 'db' | 'elements' | 'holder'> & { user: { _id: string } };
export type TrashOwner = 'own' | 'others';

const SELECT_ENTRIES = `SELECT id, element_type AS elementType, board_id AS boardId,
    coalesce(record ->> '$.location.position.addedDate', 0) AS addedDate
  FROM readable_elements
  WHERE state = 'TRASHED' AND record ->> '$.location.section' = 'TRASH'
    AND (record ->> '$.location.position.addedBy' IS ?) = ?
  ORDER BY addedDate DESC, id`;

const mayRemove = ({ id, elementType, boardId }: TrashEntry, permissionOn: (id: ElementId) => number) =>
  validateElementTypeSavePermission(permissionOn(boardId), elementType) &&
  (!isBoard(elementType) || validateElementTypeSavePermission(permissionOn(id), elementType));

/** What the user, or everybody else, has put into the trash of boards that the user may still change. Newest first. */
export function getTrashEntries({ db, elements, holder, user }: TrashAsker, whose: TrashOwner): TrashEntry[] {
  const permissionOn = memoize((id: ElementId) => getPermission(elements, holder, id));
  return db
    .all<TrashEntry>(SELECT_ENTRIES, user._id, Number(whose === 'own'))
    .filter((entry) => mayRemove(entry, permissionOn) && (whose === 'own' || canWrite(permissionOn(entry.boardId))));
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
