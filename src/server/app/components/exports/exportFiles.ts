import { createWriteStream, mkdirSync, readdirSync, rmSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { cutText } from '#common/utils/stringUtil.ts';
import { HOUR } from '#common/utils/timeUtil.ts';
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

/** A name that every file system takes, and that leads into no other folder. */
export const toFileName = (text: string) =>
  cutText(text.replace(/[\p{Cc}\p{Cs}\s\\/:*?"<>|]+/gu, ' '), MAX_NAME_LENGTH).replace(/^[. ]+|[. ]+$/g, '') ||
  'Untitled';

/** Finished exports. Whoever knows the key may download one, for an hour. */
export function createExportFiles(dataDir: string) {
  const folder = join(dataDir, 'exports');
  const remove = (key: string) => rmSync(join(folder, key), { force: true });

  function has(key: string) {
    const file = /^\w+$/.test(key) ? statSync(join(folder, key), { throwIfNoEntry: false }) : undefined;
    return file !== undefined && Date.now() - file.mtimeMs < HOUR;
  }

  function removeExpired() {
    for (const key of readdirSync(folder)) if (!has(key)) remove(key);
  }

  mkdirSync(folder, { recursive: true });
  removeExpired();

  return {
    folder,
    has,

    /** Answers the path on the files' origin. */
    async add(fileName: string, chunks: AsyncIterable<Uint8Array> | Iterable<Uint8Array>) {
      removeExpired();
      const key = createFileId();
      await pipeline(chunks, createWriteStream(join(folder, key))).catch((error) => {
        remove(key);
        throw error;
      });
      return `${EXPORTS_PATH}/${key}/${encodeURIComponent(fileName)}`;
    },
  };
}
