/*
 * Runs the service on contents that are slow to read or very long, and checks that `watch` has
 * noticed nothing out of bounds meanwhile. The first group writes a database in an older form by
 * hand, so opening it takes it through the later migrations. The last test makes its heavy
 * contents through the socket instead. Each test has a data folder of its own, and the service is
 * closed before the test opens the same database directly.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { it as baseIt, describe, expect } from 'vitest';
import type { AppInitResponse } from '#common/api/usersApi.ts';
import { createFileStorage } from './app/components/storage/fileStorage.ts';
import { openStores } from './app/serviceContext.ts';
import { MIGRATIONS } from './database/migrations.ts';
import { callApi, signUp } from './testing/apiClient.ts';
import { batch, create, onCanvas } from './testing/sharedBoard.ts';
import { connectSocket } from './testing/testSocket.ts';
import { isUnnoticed, startWatchedService } from './testing/watchedService.ts';

const it = baseIt.extend<{ dataDir: string }>({
  // biome-ignore lint/correctness/noEmptyPattern: the test runner reads a fixture's needs from this pattern
  dataDir: async ({}, use) => {
    // The folder is made before the test and removed once `use` returns, so a service or
    // connection has to be closed within the test.
    const dataDir = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
    await use(dataDir);
    await rm(dataDir, { recursive: true, force: true });
  },
});

/** Of all JSON texts the slowest to read: a hundred times as slow as its length says. */
const getSlowList = (count: number) => `[${'[],'.repeat(count - 1)}[]]`;

describe('what was stored before there was a limit', () => {
  // The index of the first migration that mentions `element_facts` is also the number of those
  // before it. So it serves both as the end of the slice and as the `user_version` of the old
  // database.
  const FIRST_WITH_FACTS = MIGRATIONS.findIndex((migration) => migration.includes('element_facts'));
  const boardId = '1Wa2bc0000010a';

  /** A database as older builds have left it, with a board that holds the given contents. */
  function fillOldDatabase(dataDir: string, contents: [id: string, elementType: string, content: string][]) {
    const connection = new DatabaseSync(join(dataDir, 'quorvine.sqlite'));
    for (const migration of MIGRATIONS.slice(0, FIRST_WITH_FACTS)) connection.exec(migration);
    connection.exec(`PRAGMA user_version = ${FIRST_WITH_FACTS}; DELETE FROM search_pending`);
    const add = connection.prepare(
      `INSERT INTO elements (id, element_type, parent_id, board_id, state, changed_at, record)
       VALUES (?, ?, ?, ?, 'PRESENT', 1, ?)`,
    );
    add.run(boardId, 'BOARD', null, null, `{"_id":"${boardId}","elementType":"BOARD","content":{"title":"Old"}}`);
    for (const [id, elementType, content] of contents) {
      const location = JSON.stringify(onCanvas(boardId));
      // The content goes into the record as text, exactly as given, without being parsed and
      // written anew.
      const record = `{"_id":"${id}","elementType":"${elementType}","location":${location},"content":${content}}`;
      add.run(id, elementType, boardId, boardId, record);
    }
    // The insert trigger on `elements` has put every new id into `search_pending`. Without this
    // the service would also have all of them to index for search.
    connection.exec('DELETE FROM search_pending');
    connection.close();
  }

  it('opens, can be changed, and holds nobody up', async ({ dataDir }) => {
    const slow = `{"title":"Plan","mention":{"id":"a","email":"a@example.com","name":"A"},"slow":${getSlowList(700_000)}}`;
    // Each record has about 2.1 million characters and 700,000 opening brackets. The migration
    // counts 50 for each bracket, so the weight is about 37 million, far above 1,000,000. The four
    // boards therefore lose `slow`, which is longer than 10,000 bytes, and keep `title` and
    // `mention`. Cards are not among the types that are set aside, so the other three stay as
    // heavy as they are.
    fillOldDatabase(dataDir, [
      ...['a', 'b', 'c', 'd'].map((id): [string, string, string] => [id, 'BOARD', slow]),
      ...['e', 'f', 'g'].map((id): [string, string, string] => [id, 'CARD', slow]),
    ]);
    let service = await startWatchedService(dataDir);
    const ann = await signUp(service.origin);
    await service.close();
    // The rights are written straight into the database while no service runs. The board's `acl`
    // names Ann and `link`, and the permission has that same `link` as its `aclId`, which lets the
    // token open the board without an account.
    const stores = openStores(dataDir);
    const board = stores.elements.get(boardId);
    if (board) stores.elements.save({ ...board, acl: { [ann.userId]: 31, link: 1 } });
    const link = { id: 'link', aclId: 'link', boardId, value: 1, passwordHash: null, passwordVersion: 0 };
    stores.permissions.save({ ...link, status: 'ACTIVE' });
    const token = await stores.permissionTokens.issue({ ...link, status: 'ACTIVE' });
    stores.db.close();

    service = await startWatchedService(dataDir);
    const socket = await connectSocket(service.origin, ann);
    const load = (route: string, account?: typeof ann) => callApi<AppInitResponse>(service.origin, route, account);
    const found: string[][] = [];
    const noticed = await service.watch(async () => {
      found.push(Object.keys((await load('users/me/app-init', ann)).body.elements));
      found.push(Object.keys((await load(`elements/boards?ids=${boardId}&tokens=${token}`)).body.elements));
      expect(await socket.send({ type: 'ELEMENT_UPDATE', updates: [{ id: 'a', changes: { title: 'New' } }] })).toEqual({
        status: 200,
      });
    });
    socket.socket.close();
    await service.close();
    // Only the ids that must be there are named, and more may come. The first list is what Ann
    // loads, the second what the guest loads with the token.
    expect(found).toEqual([
      expect.arrayContaining([boardId, 'a', 'b', 'c', 'd']),
      expect.arrayContaining(['a', 'e', 'g']),
    ]);
    expect(noticed).toSatisfy(isUnnoticed);
  }, 120_000);

  it('may name one file any number of times', async ({ dataDir }) => {
    // Each text has 10 million characters before its link, so the sixty cards hold about 600
    // million. Reading them all into memory together would be costly, which is why memory has a
    // bound here too.
    const words = `{"textContent":"${'word '.repeat(2e6)} http://a/storage/abc/photo.png"}`;
    fillOldDatabase(
      dataDir,
      Array.from({ length: 60 }, (_, at) => [`${at}`, 'CARD', words]),
    );
    const stores = openStores(dataDir);
    const storage = createFileStorage(stores.db, dataDir);
    const address = { filesOrigin: 'http://files.test', name: 'a.txt', contentType: 'text/plain' };
    await storage.add(Buffer.from('text'), address);
    stores.db.close();
    const service = await startWatchedService(dataDir);
    // Nothing is asked of the service in these three seconds, so what is watched is the work it
    // does by itself after starting.
    const noticed = await service.watch(() => new Promise((resolve) => setTimeout(resolve, 3000)));
    await service.close();
    expect(noticed).toSatisfy(isUnnoticed);
    expect(noticed.memory).toBeLessThan(500);
  }, 120_000);
});

it('holds nobody up, whatever somebody copies and throws away', async ({ dataDir }) => {
  let service = await startWatchedService(dataDir);
  const ann = await signUp(service.origin);
  const { socket, send } = await connectSocket(service.origin, ann);
  // Six characters of the home board's id, then `000001`, then two digits: 0 gives `10` and 50
  // gives `60`. The length stays the same up to 89.
  const newId = (at: number) => `${ann.homeId.slice(0, 6)}000001${10 + at}`;
  const copies = Array.from({ length: 12 }, (_, at) => ({
    originalElementId: newId(0),
    newElementId: newId(at + 1),
    newElementLocation: onCanvas(ann.homeId),
  }));
  const trash = { parentId: `${ann.homeId}-trash`, section: 'TRASH' };
  // The list is parsed here, before the watch begins.
  const slow = { textContent: { type: 'doc', content: [], later: JSON.parse(getSlowList(300_000)) } };

  const noticed = await service.watch(async () => {
    expect(await send(create(newId(0), ann.homeId, 'CARD', slow))).toEqual({ status: 200 });
    const [copy] = copies;
    // The location in the trash replaces the canvas one of the first copy, and the request has to
    // be refused with 400.
    const intoTrash = { type: 'ELEMENT_DUPLICATE_CONTENTS', elements: [{ ...copy, newElementLocation: trash }] };
    expect(await send(intoTrash)).toMatchObject({ status: 400 });
    for (const each of copies.slice(0, 4)) await send({ type: 'ELEMENT_DUPLICATE_CONTENTS', elements: [each] });
    const moves = copies.slice(0, 4).map(({ newElementId: id }) => ({ id, location: trash }));
    for (const move of moves)
      expect(await send({ type: 'ELEMENT_MOVE_MULTI', moves: [move] })).toEqual({ status: 200 });
    // The location that `create` gives is replaced by one in the inbox without a position, so the
    // element has no score.
    const unscored = { ...create(newId(50), ann.homeId), location: { parentId: ann.homeId, section: 'INBOX' } };
    expect(await send(batch(unscored))).toEqual({ status: 200 });
    expect((await callApi(service.origin, 'users/me/trash', ann)).status).toBe(200);
  });
  socket.close();
  await service.close();
  // Starts once more on what the test has left behind, copies in the trash included. `noticed` was
  // taken before, so this start is not measured.
  service = await startWatchedService(dataDir);
  await service.close();
  expect(noticed).toSatisfy(isUnnoticed);
}, 120_000);
