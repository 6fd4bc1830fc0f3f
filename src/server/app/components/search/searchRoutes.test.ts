import { expect } from 'vitest';
import {
  BOARD_SEARCH_ROUTE,
  type BoardSearchResponse,
  ELEMENT_SEARCH_ROUTE,
  type ElementSearchResponse,
} from '#common/api/searchApi.ts';
import { inTrash, it, move, type Scene } from '../../../testing/sharedBoard.ts';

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

  expect(await find(scene, ann, 'cafe')).toEqual([sharedId, privateId].sort());
  expect(await find(scene, ann, 't:column cafe')).toEqual([privateId]);
  expect(await find(scene, ann, 'at 10:45')).toEqual([]);
  expect(await find(scene, bob, 'cafe')).toEqual([sharedId]);
  expect(await find(scene, eve, 'cafe')).toEqual([]);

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
      await request<BoardSearchResponse>(`${BOARD_SEARCH_ROUTE}?query=fern&size=1&offset=${offset}`, {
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
