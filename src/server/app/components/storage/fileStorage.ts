import { createWriteStream, mkdirSync, rmSync } from 'node:fs';
import { readFile, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { parseStoredFileUrl, STORAGE_PATH } from '#common/files/storedFileUrls.ts';
import type { Database } from '#server/database/database.ts';
import { keepPrivate } from '#server/database/secretFile.ts';
import { badRequest } from '../../http/refusals.ts';
import { createSecretId } from '../ids/idSource.ts';

const FILE_ID_LENGTH = 24;
const MAX_NAME_LENGTH = 120;

export type StoredFile = { id: string; contentType: string; size: number };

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

const withExactSize = (size: number) =>
  async function* (chunks: AsyncIterable<Buffer> | Iterable<Buffer>) {
    let received = 0;
    for await (const chunk of chunks) {
      received += chunk.length;
      if (received > size) throw badRequest('The file is larger than announced.', 413);
      yield chunk;
    }
    if (received < size) throw badRequest('The file is incomplete.');
  };

/** Uploads, and the copies made of them. A file never changes once it is stored. */
export function createFileStorage(db: Database, dataDir: string) {
  const folder = join(dataDir, 'storage');
  const incomingFolder = join(folder, 'incoming');
  const incomingIds = new Set<string>();
  rmSync(incomingFolder, { recursive: true, force: true });
  mkdirSync(incomingFolder, { recursive: true });
  keepPrivate(folder);

  const get = (id: string) =>
    db.get<StoredFile>('SELECT id, content_type AS contentType, size FROM stored_files WHERE id = ?', id);

  async function write({ id, contentType, size }: StoredFile, chunks: AsyncIterable<Buffer> | Iterable<Buffer>) {
    if (get(id) || incomingIds.has(id)) throw badRequest('This file has been stored already.', 409);

    const incomingPath = join(incomingFolder, id);
    incomingIds.add(id);
    try {
      await pipeline(withExactSize(size)(chunks), createWriteStream(incomingPath, { flush: true }));
      await rename(incomingPath, join(folder, id));
      db.run(
        'INSERT INTO stored_files (id, content_type, size, created_at) VALUES (?, ?, ?, ?)',
        ...[id, contentType, size, Date.now()],
      );
    } finally {
      await rm(incomingPath, { force: true });
      incomingIds.delete(id);
    }
  }

  return {
    /** Holds each file under its id. */
    folder,
    get,
    write,
    getPath: ({ id }: StoredFile) => join(folder, id),
    read: ({ id }: StoredFile) => readFile(join(folder, id)),

    remove(id: string) {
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
      { filesOrigin, name, contentType }: { filesOrigin: string; name: string; contentType: string },
    ) {
      const id = createFileId();
      await write({ id, contentType, size: data.length }, [data]);
      return buildFileUrl(filesOrigin, id, name);
    },
  };
}

export type FileStorage = ReturnType<typeof createFileStorage>;
