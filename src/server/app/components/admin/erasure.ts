import { omit, uniq } from 'es-toolkit';
import type { DeletedAssetResult } from '#common/api/adminApi.ts';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { UserCall } from '../../http/route.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { getFileIds, getNamedFileIds } from '../storage/fileUse.ts';

/** The element and all that lies in it, deleted or not. */
function getBranch(elements: ElementStore, id: string) {
  const root = elements.get(id);
  const branch = root ? [root] : [];
  for (const { _id } of branch) for (const child of elements.getChildren(_id)) branch.push(child);
  return branch;
}

/** Removes the files whose addresses stand anywhere in the given data, unless something stored still names them. */
export function removeFilesOf(call: UserCall, data: unknown) {
  const ids = uniq(getFileIds(JSON.stringify(data ?? null))).filter((id) => call.storage.get(id));
  const inUse = ids.length > 0 ? getNamedFileIds(call.db) : undefined;
  return ids.map((s3Key): DeletedAssetResult => {
    if (inUse?.has(s3Key)) return { s3Key, success: false, code: 'IN_USE', message: 'Something else still uses it.' };
    try {
      call.storage.remove(s3Key);
      return { s3Key, success: true };
    } catch (error) {
      return { s3Key, success: false, message: String(error) };
    }
  });
}

/**
 * Takes content, comments and files from a deleted element and from all that lies in it.
 * The bare rows stay, so that a window that wakes up later learns of the deletion.
 */
export function eraseDeleted(call: UserCall, id: string) {
  const { db, elements } = call;
  const branch = getBranch(elements, id);
  db.transaction(() => {
    for (const element of branch) {
      const location = element.location && { ...element.location, section: BoardSection.DELETED };
      elements.save({ ...omit(element, ['content']), location });
      db.run('DELETE FROM comments WHERE thread_id = ?', element._id);
      db.run('DELETE FROM deletions WHERE element_id = ?', element._id);
    }
  });

  return removeFilesOf(
    call,
    branch.map(({ content }) => content),
  );
}
