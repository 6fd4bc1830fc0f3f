import { createWriteStream, mkdirSync, rmSync, statfsSync } from 'node:fs';
import { readFile, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { sumBy } from 'es-toolkit';
import { parseStoredFileUrl, STORAGE_PATH } from '#common/files/storedFileUrls.ts';
import type { Database } from '#server/database/database.ts';
import { keepPrivate } from '#server/database/secretFile.ts';
import { badRequest, noRoomForFiles } from '../../http/refusals.ts';
import { createSecretId } from '../ids/idSource.ts';
import type { Upload } from './makingWay.ts';

const FILE_ID_LENGTH = 24;
const MAX_NAME_LENGTH = 120;

/** In bytes. So much of the disk is left to the edits, or a tenth of a small one. */
const KEPT_FREE = 2e9;

/** `isHeavy` is 1 for a picture before which windows would stand still, and null while that is not known. */
export type StoredFile = { id: string; contentType: string; size: number; isHeavy?: number | null };
/** What the service has drawn for everybody has been uploaded by nobody. */
export type NewFile = StoredFile & { uploadedBy?: string };

type Incoming = NewFile & { received: number; stop(): void };

/** Whoever knows the id may read the file. */
export const createFileId = () => createSecretId(FILE_ID_LENGTH);

/** The name is only there for people, and for what they save from the address. */
export function buildFileUrl(filesOrigin: string, id: string, name: string) {
  const plainName = name
    .slice(-MAX_NAME_LENGTH)
    .replace(/[^\p{L}\p{M}\p{N}_.-]+/gu, '_')
    .replace(/^\.*$/, 'file');
  return `${filesOrigin}${STORAGE_PATH}/${id}/${encodeURIComponent(plainName)}`;
}

async function* withExactSize(chunks: AsyncIterable<Buffer> | Iterable<Buffer>, file: Incoming) {
  for await (const chunk of chunks) {
    file.received += chunk.length;
    if (file.received > file.size) throw badRequest('The file is larger than announced.', 413);
    yield chunk;
  }
  if (file.received < file.size) throw badRequest('The file is incomplete.');
}

/** Uploads, and the copies made of them. A file never changes once it is stored. */
export function createFileStorage(db: Database, dataDir: string) {
  const folder = join(dataDir, 'storage');
  const incomingFolder = join(folder, 'incoming');
  const incoming = new Map<string, Incoming>();
  rmSync(incomingFolder, { recursive: true, force: true });
  mkdirSync(incomingFolder, { recursive: true });
  keepPrivate(folder);

  const get = (id: string) =>
    db.get<NewFile>(
      `SELECT id, content_type AS contentType, size, coalesce(uploaded_by, '') AS uploadedBy, is_heavy AS isHeavy
       FROM stored_files WHERE id = ?`,
      id,
    );

  /** In bytes, without what the uploads on their way still bring. */
  function getSpareRoom(share = 1) {
    const { bavail, blocks, bsize } = statfsSync(folder);
    // Some disks in a network do not tell their size.
    if (blocks === 0) return Infinity;
    const awaited = sumBy([...incoming.values()], ({ size, received }) => size - received);
    return bavail * bsize - awaited - share * Math.min(KEPT_FREE, (blocks * bsize) / 10);
  }

  /** `stop` ends the upload when others need its room. */
  async function write(file: NewFile, chunks: AsyncIterable<Buffer> | Iterable<Buffer>, stop = () => {}) {
    const { id, contentType, size, uploadedBy = null, isHeavy = null } = file;
    if (get(id) || incoming.has(id)) throw badRequest('This file has been stored already.', 409);
    // What the service makes of an upload finds room where the next upload has to wait.
    if (getSpareRoom(0.5) < size) throw noRoomForFiles();

    const incomingPath = join(incomingFolder, id);
    const upload = { ...file, received: 0, stop };
    incoming.set(id, upload);
    try {
      await pipeline(withExactSize(chunks, upload), createWriteStream(incomingPath, { flush: true }));
      await rename(incomingPath, join(folder, id));
      db.run(
        `INSERT INTO stored_files (id, content_type, size, created_at, uploaded_by, is_heavy)
         VALUES (?, ?, ?, ?, ?, ?)`,
        ...[id, contentType, size, Date.now(), uploadedBy, isHeavy],
      );
    } finally {
      await rm(incomingPath, { force: true });
      incoming.delete(id);
    }
  }

  return {
    /** Holds each file under its id. */
    folder,
    get,
    write,
    getSpareRoom,
    /** The newest first. */
    getIncoming: (): Upload[] =>
      [...incoming.values()].reverse().map(({ id, size, uploadedBy = '' }) => ({ id, size, uploadedBy })),
    getPath: ({ id }: StoredFile) => join(folder, id),
    read: ({ id }: StoredFile) => readFile(join(folder, id)),
    noteIsHeavy: (id: string, isHeavy: boolean) =>
      db.writeIfPossible(() => db.run('UPDATE stored_files SET is_heavy = ? WHERE id = ?', Number(isHeavy), id)),

    remove(id: string) {
      incoming.get(id)?.stop();
      rmSync(join(folder, id), { force: true });
      db.run('DELETE FROM stored_files WHERE id = ?', id);
    },

    /** The file at an address of ours. */
    find(url: unknown) {
      const id = parseStoredFileUrl(url)?.id;
      return id ? get(id) : undefined;
    },

    /** Stores what the service has made, and answers its address. */
    async add(
      data: Buffer,
      { filesOrigin, name, ...file }: Omit<NewFile, 'id' | 'size'> & { filesOrigin: string; name: string },
    ) {
      const id = createFileId();
      await write({ ...file, id, size: data.length }, [data]);
      return buildFileUrl(filesOrigin, id, name);
    },
  };
}

export type FileStorage = ReturnType<typeof createFileStorage>;
