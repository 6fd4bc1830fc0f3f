import { sortBy } from 'es-toolkit';
import { DEFAULT_FILE_MAX_SIZE } from '#common/files/fileConstants.ts';
import type { Database } from '#server/database/database.ts';
import { readNamedFileIds } from './fileUse.ts';

/** In bytes, of what each person has uploaded last: its element may still wait on a device without a line. */
const KEPT_FOR_EACH = 1e9;
/** A window sends four files at once. To end one of those for another would go on for ever. */
const KEPT_INCOMING = 4 * DEFAULT_FILE_MAX_SIZE;

export type Upload = { id: string; size: number; uploadedBy: string };

/** `incoming` are the uploads that are still on their way, the newest first. */
export type MakingWayOrder = { missing: number; incoming: Upload[] };

/** All but the newest of each person. With each stands how much its owner has when its turn comes. */
function listOlder(uploads: Upload[], kept: number) {
  const lengths = new Map<string, number>();
  return uploads.flatMap(({ id, size, uploadedBy }) => {
    const newer = lengths.get(uploadedBy) ?? 0;
    lengths.set(uploadedBy, newer + size);
    return newer < kept ? [] : [{ id, size, length: newer + size }];
  });
}

/**
 * The files that make way for so many bytes on a full disk, of those that nothing stored names: one by one the oldest of
 * whoever has most of them left. Reads whole tables.
 */
export function listMakingWay(db: Database, { missing, incoming }: MakingWayOrder) {
  const named = readNamedFileIds(db, { withDeleted: true });
  const stored = db.all<Upload>(
    `SELECT /* goes through all */ id, size, uploaded_by AS uploadedBy FROM stored_files
     WHERE uploaded_by IS NOT NULL ORDER BY created_at DESC`,
  );
  const unnamed = stored.filter(({ id }) => !named.has(id));
  const older = [...listOlder(incoming, KEPT_INCOMING), ...listOlder(unnamed, KEPT_FOR_EACH)];

  let rest = missing;
  return sortBy(older, [({ length }) => -length]).filter(({ size }) => {
    const isNeeded = rest > 0;
    rest -= size;
    return isNeeded;
  });
}
