/*
 * Opens its own connection to the database file, adds a log table that triggers fill, and reads
 * current and past records of elements back as parsed JSON.
 */
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import type { QVElement } from '#common/elements/elementModel.ts';

/** Has the database itself note every write of an element, so that one made twice or out of turn shows. */
export function watchDatabase(dataDir: string) {
  const db = new DatabaseSync(join(dataDir, 'quorvine.sqlite'), { timeout: 5000 });
  // The `elements` table must exist already, or the triggers cannot be made. A second call on the
  // same file throws, because `writes` is there by then.
  db.exec(`
    CREATE TABLE writes (id TEXT, record TEXT);
    CREATE TRIGGER note_insert AFTER INSERT ON elements
      BEGIN INSERT INTO writes (id, record) VALUES (new.id, new.record); END;
    CREATE TRIGGER note_update AFTER UPDATE ON elements
      BEGIN INSERT INTO writes (id, record) VALUES (new.id, new.record); END;
  `);
  const read = (sql: string, id: string) =>
    db
      .prepare(sql)
      .all(id)
      .map(({ record }): QVElement => JSON.parse(String(record)));

  return {
    getChildren: (parentId: string) => read('SELECT record FROM elements WHERE parent_id = ?', parentId),
    // Oldest first, as `rowid` grows with each logged write.
    getHistory: (id: string) => read('SELECT record FROM writes WHERE id = ? ORDER BY rowid', id),
    close: () => db.close(),
  };
}
