import { expect, vi } from 'vitest';
import {
  BOARD_SEARCH_ROUTE,
  type BoardSearchResponse,
  ELEMENT_SEARCH_ROUTE,
  type ElementSearchResponse,
} from '#common/api/searchApi.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { batch, create, inTrash, it, move, remove, type Scene, update } from '#server/testing/sharedBoard.ts';

async function find({ request }: Scene, { token }: { token: string }, query: string) {
  const { body } = await request<ElementSearchResponse>(`${ELEMENT_SEARCH_ROUTE}?${new URLSearchParams({ query })}`, {
    token,
  });
  return body.results.map(({ id }) => id).sort();
}

it('finds only what the user can read, and nothing on a trashed board', async ({ scene }) => {
  const { ann, bob, eve, seed, boardId, homeId } = scene;
  const innerId = seed.add('BOARD', boardId);
  const sharedId = seed.add('CARD', innerId, { content: { textContent: 'CAFÉ at 10:30' } });
  const privateId = seed.add('COLUMN', homeId, { content: { title: 'Café' } });

  expect(await find(scene, ann, '')).toEqual([]);
  expect(await find(scene, ann, 'cafe')).toEqual([sharedId, privateId].sort());
  expect(await find(scene, ann, ' ')).toEqual([]);
  expect(await find(scene, ann, 't:column cafe')).toEqual([privateId]);
  expect(await find(scene, ann, 'type:note "cafe  at"')).toEqual([sharedId]);
  expect(await find(scene, ann, 'at 10:45')).toEqual([]);
  expect(await find(scene, bob, 'cafe')).toEqual([sharedId]);
  expect(await find(scene, eve, 'cafe')).toEqual([]);
  // Of the boards that come with an account, one is a place to open.
  expect(await find(scene, ann, 't:board home')).toEqual([homeId]);
  expect(await find(scene, ann, 'templates')).toEqual([]);
  // Nobody looks for an example in a template that everybody can open.
  expect(await find(scene, ann, 'reclaimed brick takes six weeks')).toEqual([]);

  await ann.send(move(innerId, inTrash(boardId)));
  expect(await find(scene, bob, 'cafe')).toEqual([]);
});

it('pages boards with their excerpts, and names no board above that is not shared', async ({ scene }) => {
  const { bob, seed, boardId, request } = scene;
  for (const title of ['One', 'Two']) {
    seed.add('CARD', seed.add('BOARD', boardId, { content: { title } }), { content: { textContent: 'Tall ferns' } });
  }
  const getPage = async (offset: number) =>
    (
      await request<BoardSearchResponse>(`${BOARD_SEARCH_ROUTE}?query=t:note%20fern&size=1&offset=${offset}`, {
        token: bob.token,
      })
    ).body;

  const first = await getPage(0);
  expect(first).toMatchObject({
    total: 2,
    results: [{ ancestors: [{ _id: boardId }], innerHits: [{ content: ['Tall [hit]fern[/hit]s'] }] }],
  });
  expect((await getPage(1)).results[0]?._id).not.toBe(first.results[0]?._id);
});

it("finds a picture by its file's name", async ({ scene }) => {
  const { ann, seed, boardId } = scene;
  const id = seed.add('IMAGE', boardId, { content: { uploadFilename: 'Smoked herring.jpg' } });
  seed.add('IMAGE', boardId, { content: { uploadFilename: 7 } });
  expect(await find(scene, ann, 'herring')).toEqual([id]);
});

it('finds the words of a synced copy for whoever sees only the copy', async ({ scene }) => {
  const { ann, bob, seed, boardId, homeId, secretId, request } = scene;
  const cloneId = seed.add('CLONE', boardId, { content: { linkTo: secretId } });
  expect(await find(scene, bob, 't:note secret')).toEqual([cloneId]);
  expect(await find(scene, ann, 'secret')).toEqual([secretId, cloneId].sort());

  const { body } = await request<BoardSearchResponse>(`${BOARD_SEARCH_ROUTE}?query=secret`, bob);
  expect(body.results).toMatchObject([{ _id: boardId, innerHits: [{ _id: cloneId, content: ['[hit]secret[/hit]'] }] }]);

  await ann.send(move(secretId, inTrash(homeId)));
  expect(await find(scene, ann, 'secret')).toEqual([cloneId]);
});

it('follows a comment as it is written, changed and deleted', async ({ scene }) => {
  const { ann, bob, boardId, newId } = scene;
  const threadId = newId();
  const _id = `cm_${newId()}`;
  await ann.send(create(threadId, boardId, 'COMMENT_THREAD'));
  expect(await find(scene, bob, 'oak')).toEqual([]);

  await ann.send({ type: 'COMMENTS_ADD', _id, threadId, text: convertSimpleStringToTiptapContent('Oak?') });
  expect(await find(scene, bob, 'oak')).toEqual([threadId]);

  await ann.send({ type: 'COMMENTS_UPDATE', _id, text: convertSimpleStringToTiptapContent('Elm!') });
  expect(await find(scene, bob, 'oak')).toEqual([]);
  expect(await find(scene, bob, 'elm')).toEqual([threadId]);

  await ann.send({ type: 'COMMENTS_DELETE', _id, threadId });
  expect(await find(scene, bob, 'elm')).toEqual([]);
});

it('finds the cells of a table, and of a formula its result', async ({ scene }) => {
  const { ann, seed, boardId } = scene;
  const data = [['Gravel', '21', '=B1*2'].map((value) => ({ value }))];
  const tableId = seed.add('TABLE', boardId, { content: { tableContent: { data } } });

  expect(await find(scene, ann, 'gravel')).toEqual([tableId]);
  expect(await find(scene, ann, '42')).toEqual([tableId]);
  expect(await find(scene, ann, 'b1')).toEqual([]);
});

it('keeps only the beginning of what the formulas of a table make of a long text', async ({ scene }) => {
  const { ann, seed, stores, boardId } = scene;
  const data = [[{ value: 'a'.repeat(32_000) }], ...Array.from({ length: 200 }, () => [{ value: '=A1' }])];
  const tableId = seed.add('TABLE', boardId, { content: { tableContent: { data } } });
  expect(await find(scene, ann, 'aaa')).toEqual([tableId]);
  const [{ length }] = stores.db.all<{ length: number }>('SELECT max(length(folded)) AS length FROM search_texts');
  expect(length).toBeLessThan(2.1e6);
});

it('lets other work run while it indexes a backlog, and misses nothing written meanwhile', async ({ scene }) => {
  const { ann, bob, seed, stores, boardId, noteId, request } = scene;
  stores.db.transaction(() => Array.from({ length: 1200 }, () => seed.add('CARD', boardId)));
  const countPending = () => stores.db.all('SELECT 1 FROM search_pending').length;

  const indexing = stores.searchIndex.catchUp();
  await new Promise(setImmediate);
  expect(countPending()).toBeGreaterThan(0);
  seed.change(noteId, { content: { textContent: 'moss' } });
  await indexing;

  expect(countPending()).toBe(0);
  expect(await find(scene, ann, 'moss')).toEqual([noteId]);
  const { body } = await request<ElementSearchResponse>(`${ELEMENT_SEARCH_ROUTE}?query=type:note`, bob);
  expect(body.total).toBe(1201);
});

it('shows no text that was taken out, also while the index is behind', async ({ scene }) => {
  const { ann, bob, seed, stores, boardId, request } = scene;
  const [deletedId, editedId] = [0, 1].map(() =>
    seed.add('CARD', boardId, { content: { textContent: 'Moss is confidential' } }),
  ) as [string, string];
  const readExcerpts = async () => {
    const { body } = await request<BoardSearchResponse>(`${BOARD_SEARCH_ROUTE}?query=moss`, bob);
    return JSON.stringify(body.results.map(({ innerHits }) => innerHits));
  };
  expect(await readExcerpts()).toContain('confidential');

  vi.spyOn(stores.searchIndex, 'whenCurrent').mockResolvedValue();
  await ann.send(batch(remove(deletedId), update(editedId, { textContent: 'Moss' })));
  expect(await readExcerpts()).not.toContain('confidential');
});

it('finds a board that was opened by its link, until the link gets a password', async ({ scene }) => {
  const { eve, seed, stores, boardId, request } = scene;
  const link = { id: 'link', aclId: 'visitors', boardId, value: 1, status: 'ACTIVE', passwordVersion: 0 } as const;
  seed.add('CARD', boardId, { content: { textContent: 'Moss' } });
  seed.grant(boardId, link.aclId, link.value);
  stores.permissions.save({ ...link, passwordHash: null });
  const search = async () =>
    (await request<BoardSearchResponse>(`${BOARD_SEARCH_ROUTE}?query=moss`, { token: eve.token })).body.results;
  expect(await search()).toEqual([]);

  const tokens = [await stores.permissionTokens.issue({ ...link, passwordHash: null })];
  await eve.send({ type: 'USER_NAVIGATE', newBoardId: boardId, persist: true, tokens });
  const [result] = await search();
  expect(result).toMatchObject({ permissionId: 'link', userIds: [], ancestors: [] });
  expect(result.board.acl).toEqual({ visitors: 1 });

  stores.permissions.save({ ...link, passwordHash: 'secret' });
  expect(await search()).toEqual([]);
});
