import { createWriteStream, mkdirSync, readdirSync, rmSync, statfsSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { groupBy, maxBy, sumBy } from 'es-toolkit';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { cutText } from '#common/utils/stringUtil.ts';
import { HOUR } from '#common/utils/timeUtil.ts';
import { keepPrivate } from '#server/database/secretFile.ts';
import { createFileId } from '../storage/fileStorage.ts';
import { cannotExport } from './exportRefusals.ts';

export const EXPORTS_PATH = '/exports';

export const EXTENSIONS = {
  [ExportMimeType.PDF]: 'pdf',
  [ExportMimeType.PNG]: 'png',
  [ExportMimeType.DOCX]: 'docx',
  [ExportMimeType.MARKDOWN]: 'md',
  [ExportMimeType.PLAIN_TEXT]: 'txt',
};

const MAX_NAME_LENGTH = 80;

/** In bytes, for each person, whose old exports make room for a new one. The largest archive fits in. */
const MAX_KEPT_SIZE = 4e9;

/** A name that every file system takes, and that leads into no other folder. */
export const toFileName = (text: string) =>
  cutText(text.replace(/[\p{Cc}\p{Cs}\s\\/:*?"<>|]+/gu, ' '), MAX_NAME_LENGTH).replace(/^[. ]+|[. ]+$/g, '') ||
  'Untitled';

type Export = { key: string; person: string; size: number; isWhole: boolean };

const getSize = (exports: Iterable<Export>) => sumBy([...exports], ({ size }) => size);

function readFreeRoom(folder: string) {
  const { bavail, bsize } = statfsSync(folder);
  return bavail * bsize;
}

/** Finished exports. Whoever knows the key may download one, for an hour. */
export function createExportFiles(dataDir: string, maxKeptSize = MAX_KEPT_SIZE, getFreeRoom = readFreeRoom) {
  const folder = join(dataDir, 'exports');
  /** What this run has begun, the oldest first. */
  const made = new Set<Export>();

  const remove = (key: string) => rmSync(join(folder, key), { force: true });

  function has(key: string) {
    const file = /^\w+$/.test(key) ? statSync(join(folder, key), { throwIfNoEntry: false }) : undefined;
    return file !== undefined && Date.now() - file.mtimeMs < HOUR;
  }

  function removeExpired() {
    for (const key of readdirSync(folder)) if (!has(key)) remove(key);
    for (const each of made) if (each.isWhole && !has(each.key)) made.delete(each);
  }

  /** One that is still being written ends by itself. */
  function drop(each: Export) {
    made.delete(each);
    if (each.isWhole) remove(each.key);
  }

  function makeRoom(person: string) {
    const own = [...made].filter((each) => each.person === person);
    while (getSize(own) > maxKeptSize && own.length > 1) drop(own.shift() as Export);

    // All edits need room, too, so the exports leave as much free as they take.
    while (getSize(made) > getFreeRoom(folder)) {
      const byPerson = Object.values(groupBy([...made], (each) => each.person));
      const [oldest] = maxBy(byPerson, getSize) ?? [];
      if (!oldest) return;
      drop(oldest);
    }
  }

  mkdirSync(folder, { recursive: true });
  keepPrivate(folder);
  removeExpired();

  return {
    folder,
    has,

    /** Answers the path on the files' origin. `person` is who has asked for it. */
    async add(person: string, fileName: string, chunks: AsyncIterable<Uint8Array> | Iterable<Uint8Array>) {
      removeExpired();
      const added: Export = { key: createFileId(), person, size: 0, isWhole: false };
      made.add(added);
      async function* count() {
        for await (const chunk of chunks) {
          added.size += chunk.length;
          makeRoom(person);
          if (!made.has(added)) throw cannotExport('There is no room for this export');
          yield chunk;
        }
      }

      await pipeline(count, createWriteStream(join(folder, added.key))).catch((error) => {
        made.delete(added);
        remove(added.key);
        throw error;
      });
      added.isWhole = true;
      return `${EXPORTS_PATH}/${added.key}/${encodeURIComponent(fileName)}`;
    },
  };
}
