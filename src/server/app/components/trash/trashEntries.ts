import { memoize } from 'es-toolkit';
import type { ElementId } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { validateElementTypeSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import type { UserCall } from '../../http/route.ts';
import { getPermission } from '../permissions/rights.ts';

type TrashEntry = { id: ElementId; elementType: ElementType; boardId: ElementId; addedDate: number };

const SELECT_ENTRIES = `SELECT id, element_type AS elementType, board_id AS boardId,
    coalesce(record ->> '$.location.position.addedDate', 0) AS addedDate
  FROM readable_elements
  WHERE state = 'TRASHED' AND record ->> '$.location.section' = 'TRASH'
    AND (record ->> '$.location.position.addedBy' IS ?) = ?
  ORDER BY addedDate DESC, id`;

/** What the user, or everybody else, has put into the trash of boards that the user may still change. Newest first. */
export function getTrashEntries({ db, elements, holder, user }: UserCall, whose: 'own' | 'others'): TrashEntry[] {
  const permissionOn = memoize((id: ElementId) => getPermission(elements, holder, id));
  const mayRemove = ({ id, elementType, boardId }: TrashEntry) =>
    validateElementTypeSavePermission(permissionOn(boardId), elementType) &&
    (!isBoard(elementType) || validateElementTypeSavePermission(permissionOn(id), elementType));

  return db
    .all<TrashEntry>(SELECT_ENTRIES, user._id, Number(whose === 'own'))
    .filter((entry) => mayRemove(entry) && (whose === 'own' || canWrite(permissionOn(entry.boardId))));
}

/** The next page is asked for by a time, so a page never ends among elements that were trashed together. */
export function cutPage(entries: TrashEntry[], size: number) {
  const earliest = entries[size - 1]?.addedDate ?? -Infinity;
  return entries.filter(({ addedDate }) => addedDate >= earliest);
}
