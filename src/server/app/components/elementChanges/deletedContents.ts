import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementStore.ts';
import type { ChangeContext } from './elementChecks.ts';
import { getDescendants, saveEdited } from './elementWrites.ts';

const inSection = (element: StoredElement, section: BoardSection): StoredElement => ({
  ...element,
  location: element.location && { ...element.location, section },
});

/** Marks the element and what lies in it as deleted, and answers them all. Remembers what went with it, and from where. */
export function deleteWithContents(context: ChangeContext, element: StoredElement): StoredElement[] {
  const contents = getDescendants(context.elements, element._id);
  for (const { _id, location } of contents) {
    if (!location) continue;
    context.db.run(
      'INSERT OR REPLACE INTO deleted_contents (element_id, deleted_with, section) VALUES (?, ?, ?)',
      ...[_id, element._id, location.section],
    );
  }

  const deleted = [element, ...contents];
  // Children first: the store refiles what lies in an element whenever that element's state changes.
  for (const each of deleted.toReversed()) saveEdited(context, inSection(each, BoardSection.DELETED));
  return deleted;
}

/** Brings back what was deleted together with the element, parents first; not what had been deleted before. */
export function restoreContents(context: ChangeContext, id: ElementId): StoredElement[] {
  const rows = context.db.all<{ id: ElementId; section: BoardSection }>(
    'SELECT element_id AS id, section FROM deleted_contents WHERE deleted_with = ? ORDER BY rowid',
    id,
  );
  context.db.run('DELETE FROM deleted_contents WHERE deleted_with = ?', id);

  return rows.flatMap((row) => {
    const element = context.elements.get(row.id);
    const parent = element?.location && context.elements.get(getBoardIdFromTrashId(element.location.parentId));
    const mayHoldIt = parent && (isContainerType(parent) || row.section === BoardSection.ATTACHED);
    const isRestorable = element && isDeleted(element) && mayHoldIt && !isDeleted(parent);
    return isRestorable ? saveEdited(context, inSection(element, row.section)) : [];
  });
}
