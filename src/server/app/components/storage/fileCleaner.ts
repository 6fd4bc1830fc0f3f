import { DAY } from '#common/utils/timeUtil.ts';
import { repeat } from '../../backgroundWork.ts';
import type { Stores } from '../../serviceContext.ts';
import { getNamedFileIds } from './fileUse.ts';

/** For this long an undo, a copy in a clipboard or an edit made offline can still bring a file back into use. */
const KEPT_UNUSED = 30 * DAY;

type Context = Pick<Stores, 'db' | 'storage'>;

/** Removes the files that nothing but deleted elements has named for a while, and notes which have fallen out of use. */
export function removeUnusedFiles({ db, storage }: Context, now = Date.now()) {
  const named = getNamedFileIds(db, { withDeleted: false });
  const files = db.all<{ id: string; unusedSince: number | null }>(
    'SELECT id, unused_since AS unusedSince FROM stored_files',
  );

  db.transaction(() => {
    for (const { id, unusedSince } of files) {
      if (named.has(id) === (unusedSince === null)) continue;
      db.run('UPDATE stored_files SET unused_since = ? WHERE id = ?', named.has(id) ? null : now, id);
    }
  });
  // A month after a large deletion thousands fall due together, and each commit waits for the disk.
  db.transaction(() => {
    for (const { id, unusedSince } of files) {
      if (!named.has(id) && unusedSince !== null && now - unusedSince > KEPT_UNUSED) storage.remove(id);
    }
  });
}

/** Answers the function that stops it. */
export const startFileCleaner = (context: Context) =>
  repeat('Unused files could not be removed', DAY, () => removeUnusedFiles(context));
