import { omit, uniq } from 'es-toolkit';
import type { DeletedAssetResult } from '#common/api/adminApi.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { Stores } from '../../serviceContext.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { getFileIds, withNamedFiles } from '../storage/fileUse.ts';

type Context = Pick<Stores, 'db' | 'elements' | 'storage'>;

/** The element and all that lies in it, deleted or not. */
function getBranch(elements: ElementStore, id: string) {
  const root = elements.get(id);
  const branch = root ? [root] : [];
  for (const { _id } of branch) for (const child of elements.getAllChildren(_id)) branch.push(child);
  return branch;
}

/** Removes the files, unless something stored still names them. */
export async function removeFiles(context: Context, fileIds: string[]) {
  const { storage } = context;
  const ids = fileIds.filter((id) => storage.get(id));
  if (ids.length === 0) return [];

  function remove(s3Key: string, isInUse: boolean): DeletedAssetResult {
    if (isInUse) return { s3Key, success: false, code: 'IN_USE', message: 'Something else still uses it.' };
    try {
      storage.remove(s3Key);
      return { s3Key, success: true };
    } catch (error) {
      return { s3Key, success: false, message: String(error) };
    }
  }
  return withNamedFiles(context, { withDeleted: true }, (named) => ids.map((id) => remove(id, named.has(id))));
}

/**
 * Takes content and comments from the element. The bare row stays, so that a window that wakes up later learns of the
 * deletion.
 */
export function eraseElement({ db, elements }: Context, element: StoredElement) {
  const location = element.location && { ...element.location, section: BoardSection.DELETED };
  elements.save({ ...omit(element, ['content']), location });
  db.run('DELETE FROM comments WHERE thread_id = ?', element._id);
  db.run('DELETE FROM deletions WHERE element_id = ?', element._id);
  db.run('DELETE FROM edits WHERE element_id = ?', element._id);
  db.run('DELETE FROM set_aside WHERE element_id = ?', element._id);
}

/** Erases a deleted element and all that lies in it, together with their files. */
export function eraseDeleted(call: Context, id: string) {
  const branch = getBranch(call.elements, id);
  call.db.transaction(() => {
    for (const element of branch) eraseElement(call, element);
  });
  return removeFiles(call, uniq(getFileIds(JSON.stringify(branch.map(({ content }) => content)))));
}
