/*
 * Uploads small files over HTTP to a service whose disk is made up, and counts which stored files
 * are left. The size of the disk comes from a replaced `statfsSync` and the sizes of the files
 * from their records, so a few bytes pass for many gigabytes. `simulateDisk` has to run before a
 * test uploads, and a change of `disk.blocks` afterwards makes room short or plentiful.
 */
import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { range } from 'es-toolkit';
import { afterEach, expect, vi } from 'vitest';
import { PRESIGN_ROUTE, type PresignResponse } from '#common/api/attachmentsApi.ts';
import { createPng } from '#server/testing/sampleFiles.ts';
import { it, type Scene, update } from '#server/testing/sharedBoard.ts';

const GB = 1e9;

afterEach(() => {
  vi.restoreAllMocks();
  // Named imports from `node:fs` keep the replaced function until they are synced again, so this
  // has to follow the restoring.
  syncBuiltinESMExports();
});

/** A disk that holds nothing but the files, which may be as large as they like. */
function simulateDisk({ stores, ann }: Scene, gigabytes: number) {
  const { db, storage } = stores;
  const getUsed = () => db.get<{ size: number }>('SELECT coalesce(sum(size), 0) AS size FROM stored_files')?.size ?? 0;
  const disk = { blocks: gigabytes * GB, bsize: 1 };
  const { statfsSync } = fs;
  vi.spyOn(fs, 'statfsSync').mockImplementation(((path: string) => ({
    ...statfsSync(path),
    ...disk,
    bavail: disk.blocks - getUsed(),
  })) as typeof statfsSync);
  syncBuiltinESMExports();

  let time = 0;
  return {
    disk,
    countLeft: (urls: string[]) => urls.filter(storage.find).length,
    async store(uploadedBy: string | undefined, count: number) {
      const urls: string[] = [];
      for (const _ of range(count)) {
        const file = { uploadedBy, filesOrigin: 'http://files.test', name: 'a.txt', contentType: 'text/plain' };
        const url = await storage.add(Buffer.from('a'), file);
        const { id = '' } = storage.find(url) ?? {};
        // The file holds one byte, and only its record says 1 GB. The counter gives each file a
        // later time than the one before, which settles who is oldest.
        db.run('UPDATE stored_files SET size = ?, created_at = ? WHERE id = ?', GB, ++time, id);
        urls.push(url);
      }
      return urls;
    },
    async upload(scene: Scene) {
      const file = { filename: 'a.txt', contentType: 'text/plain', fileType: 'FILE', fileSize: 5 };
      const body = { ...file, elementId: scene.noteId };
      const answer = await scene.request<PresignResponse>(PRESIGN_ROUTE, { token: ann.token, body });
      if (answer.status !== 200) return answer.status;
      return (await fetch(answer.body.presignedUrl, { method: 'PUT', body: 'hello' })).status;
    },
  };
}

it('has the oldest unnamed files of whoever has most of them make way for an upload', async ({ scene }) => {
  const { ann, bob, eve, seed, boardId } = scene;
  const { disk, store, upload, countLeft } = simulateDisk(scene, 29);
  const named = await store(eve.userId, 10);
  for (const url of named) seed.add('FILE', boardId, { content: { file: { url } } });
  const deleted = await store(ann.userId, 3);
  const location = { parentId: boardId, section: 'DELETED' } as const;
  for (const url of deleted) seed.add('FILE', boardId, { content: { file: { url } }, location });
  const [some, more, most] = [await store(ann.userId, 2), await store(bob.userId, 5), await store(eve.userId, 6)];
  const countAll = () => [named, deleted, some, more, most].map(countLeft);
  expect([await upload(scene), countAll()]).toEqual([200, [10, 3, 2, 5, 6]]);

  // Now 0.1 GB is free. Unnamed files add up to 6 GB for Eve and 5 for Bob, so those that go stand
  // at 6, 5 and 5, which leaves 4 each. Eve's ten named files do not count, and neither do Ann's
  // three, which deleted elements still name.
  disk.blocks = 26.1 * GB;
  expect([await upload(scene), countAll()]).toEqual([200, [10, 3, 2, 4, 4]]);
  expect([countLeft(more.slice(1)), countLeft(most.slice(2))]).toEqual([4, 4]);
});

it('leaves the last of the disk to edits, and takes uploads again when there is room', async ({ scene }) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { ann, bob, eve, noteId } = scene;
  const { disk, store, upload, countLeft } = simulateDisk(scene, 30);
  const files = [await store(ann.userId, 1), await store(bob.userId, 3), await store(eve.userId, 5)];
  // The nine files hold more than that. All but the newest of each person go, and the 3 GB that
  // stay leave 0.2 free, too little even for five bytes beside what is kept for edits.
  disk.blocks = 3.2 * GB;
  expect([await upload(scene), await upload(scene)]).toEqual([507, 507]);
  expect(files.map(countLeft)).toEqual([1, 1, 1]);
  expect(await ann.send(update(noteId, { title: 'x' }))).toEqual({ status: 200 });

  disk.blocks = 30 * GB;
  expect(await upload(scene)).toBe(200);
  // Two refusals make one complaint, and the first upload with ample room ends it.
  expect([log.mock.calls.length, warn.mock.calls]).toEqual([1, [['Uploads go on.']]]);
});

it('ends what somebody begins to send and never finishes, once others need the room', async ({ scene }) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { eve, stores } = scene;
  const { upload } = simulateDisk(scene, 8.85);
  const ended: string[] = [];
  function begin(id: string) {
    const file = { id, contentType: 'video/mp4', size: GB, uploadedBy: eve.userId };
    async function* stall() {
      yield Buffer.from('a');
      await new Promise(() => {});
    }
    void stores.storage.write(file, stall(), () => ended.push(id));
  }

  // Seven films of 1 GB leave 1.85 GB, which is enough. With the eighth, film0 stands at 8 GB of
  // Eve's and film1 at 7, so these end first.
  for (const at of range(7)) begin(`film${at}`);
  expect([await upload(scene), ended]).toEqual([200, []]);
  begin('film7');
  await upload(scene);
  expect(ended).toEqual(['film0', 'film1']);
});

it('does not give up a picture for whose copies there is no room', async ({ scene }) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { boardId, seed, stores, stored } = scene;
  const address = { filesOrigin: 'http://files.test', name: 'pond.png', contentType: 'image/png' };
  const original = await stores.storage.add(await createPng(30, 10), address);
  // About one byte in all, set only once the original is stored.
  simulateDisk(scene, 1e-9);
  const id = seed.add('IMAGE', boardId, { content: { image: { original } } });
  await vi.waitFor(() => expect(log).toHaveBeenCalledWith('A picture got no copies:', expect.anything()), 20_000);
  expect(stored(id)?.content?.image).toEqual({ original });
});
