/*
 * Stands in for the device's database in tests, with records and files in two maps that live as
 * long as the shelf. Records are held as JSON text, so a reader gets a fresh copy and never the
 * object that was written.
 */
import type { RecordChanges } from '../recordKeeper.ts';

/** A shelf that several windows of a test can share. */
export function createMemoryShelf() {
  const records = new Map<string, string>();
  const files = new Map<string, File>();
  return {
    read: () => [...records].map(([key, text]): [string, unknown] => [key, JSON.parse(text)]),
    write(changes: RecordChanges) {
      for (const [key, record] of changes) {
        if (record === undefined) records.delete(key);
        else records.set(key, JSON.stringify(record));
      }
    },
    take: async (key: string) => records.delete(key),
    async move(from: string, to: string) {
      const text = records.get(from);
      // Without a record at `from`, the one at `to` stays untouched and the answer is false.
      if (text !== undefined) records.set(to, text);
      return records.delete(from);
    },
    writeFile: async (key: string, file: File) => void files.set(key, file),
    readFile: async (key: string) => files.get(key),
    async removeUnnamedFiles() {
      // A file stays as long as the text of some record contains its key.
      for (const key of files.keys()) if (![...records.values()].some((text) => text.includes(key))) files.delete(key);
    },
  };
}
