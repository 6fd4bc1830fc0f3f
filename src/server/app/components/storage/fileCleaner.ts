import { DAY } from '#common/utils/timeUtil.ts';
import { repeat } from '../../backgroundWork.ts';
import type { Stores } from '../../serviceContext.ts';
import { withNamedFiles } from './fileUse.ts';

/** For this long an undo, a copy in a clipboard or an edit made offline can still bring a file back into use. */
const KEPT_UNUSED = 30 * DAY;

type Context = Pick<Stores, 'db' | 'elements' | 'storage'>;

function removeUnnamed({ db, storage }: Context, named: ReadonlySet<string>, now: number) {
  const files = db.all<{ id: string; unusedSince: number | null }>(
    'SELECT /* goes through all */ id, unused_since AS unusedSince FROM stored_files',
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

/** Removes the files that nothing but deleted elements has named for a while, and notes which have fallen out of use. */
export async function removeUnusedFiles(context: Context, now = Date.now()) {
  if (!context.db.get('SELECT /* goes through all */ 1 FROM stored_files')) return;
  await withNamedFiles(context, { withDeleted: false }, (named) => removeUnnamed(context, named, now));
}

/** Answers the function that stops it. */
export function startFileCleaner(context: Context) {
  const FAILURE = 'Unused files could not be removed';
  let isStopped = false;
  const stop = repeat(FAILURE, DAY, () => {
    removeUnusedFiles(context).catch((error) => isStopped || console.error(`${FAILURE}:`, error));
  });
  return () => {
    isStopped = true;
    stop();
  };
}
