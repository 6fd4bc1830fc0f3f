import { createWriteStream, mkdirSync, readdirSync, rmSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { sumBy } from 'es-toolkit';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { cutText } from '#common/utils/stringUtil.ts';
import { HOUR } from '#common/utils/timeUtil.ts';
import { keepPrivate } from '../../../database/secretFile.ts';
import { createFileId } from '../storage/fileStorage.ts';

export const EXPORTS_PATH = '/exports';

export const EXTENSIONS = {
  [ExportMimeType.PDF]: 'pdf',
  [ExportMimeType.PNG]: 'png',
  [ExportMimeType.DOCX]: 'docx',
  [ExportMimeType.MARKDOWN]: 'md',
  [ExportMimeType.PLAIN_TEXT]: 'txt',
};

const MAX_NAME_LENGTH = 80;

/** In bytes, for each person. The largest archive fits in. */
const MAX_KEPT_SIZE = 4e9;

/** A name that every file system takes, and that leads into no other folder. */
export const toFileName = (text: string) =>
  cutText(text.replace(/[\p{Cc}\p{Cs}\s\\/:*?"<>|]+/gu, ' '), MAX_NAME_LENGTH).replace(/^[. ]+|[. ]+$/g, '') ||
  'Untitled';

type Export = { key: string; person: string; size: number };

/** Finished exports. Whoever knows the key may download one, for an hour. */
export function createExportFiles(dataDir: string, maxKeptSize = MAX_KEPT_SIZE) {
  const folder = join(dataDir, 'exports');
  /** What this run has made, the oldest first. */
  const made = new Set<Export>();

  const remove = (key: string) => rmSync(join(folder, key), { force: true });

  function has(key: string) {
    const file = /^\w+$/.test(key) ? statSync(join(folder, key), { throwIfNoEntry: false }) : undefined;
    return file !== undefined && Date.now() - file.mtimeMs < HOUR;
  }

  function removeExpired() {
    for (const key of readdirSync(folder)) if (!has(key)) remove(key);
    for (const each of made) if (!has(each.key)) made.delete(each);
  }

  /** The person's own old exports make room for a new one, while it grows. */
  function makeRoom({ person, size }: Export) {
    const own = [...made].filter((each) => each.person === person);
    let excess = size + sumBy(own, (each) => each.size) - maxKeptSize;
    for (const each of own) {
      if (excess <= 0) return;
      remove(each.key);
      made.delete(each);
      excess -= each.size;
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
      const added: Export = { key: createFileId(), person, size: 0 };
      async function* count() {
        for await (const chunk of chunks) {
          added.size += chunk.length;
          makeRoom(added);
          yield chunk;
        }
      }

      await pipeline(count, createWriteStream(join(folder, added.key))).catch((error) => {
        remove(added.key);
        throw error;
      });
      made.add(added);
      return `${EXPORTS_PATH}/${added.key}/${encodeURIComponent(fileName)}`;
    },
  };
}
