/*
 * Tests which ids a user may give to new elements and comments. An id is made from a client id and
 * a number, and the service has to refuse it with FOREIGN_ID when the client id is not one of the
 * sender's. The tests get client ids by openWindow, send actions as different users and look at
 * the answers.
 */
import { expect } from 'vitest';
import { CURRENT_USER_ROUTE, type CurrentUserResponse } from '#common/api/usersApi.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { getClientId } from '#common/uid/idValidator.ts';
import { create, it, onCanvas, remove, type Scene } from '#server/testing/sharedBoard.ts';

/**
 * Each request for the current user stands for opening a window, and its answer brings the client
 * id.
 */
const openWindow = async ({ request }: Scene, { token }: { token: string }) =>
  (await request<CurrentUserResponse>(CURRENT_USER_ROUTE, { token })).body.user.clientId;

/** All that Eve can do to take an id: each way makes something of her own with it. */
const WAYS = {
  element: ({ eve }: Scene, id: string) => create(id, eve.homeId),
  // A comment's id has a prefix, so the check must also find the client id behind it.
  comment: ({ eve, seed }: Scene, id: string) => ({
    type: 'COMMENTS_ADD',
    _id: `cm_${id}`,
    threadId: seed.add('COMMENT_THREAD', eve.homeId),
    text: toText('Hello'),
  }),
  // The card and the place for its copy are both Eve's, which leaves the new id as the only reason
  // to refuse.
  copy: ({ eve, seed }: Scene, newElementId: string) => ({
    type: 'ELEMENT_DUPLICATE_CONTENTS',
    elements: [
      { originalElementId: seed.add('CARD', eve.homeId), newElementId, newElementLocation: onCanvas(eve.homeId) },
    ],
  }),
  'copy within a copy': ({ eve, seed, newId }: Scene, newElementId: string) => {
    // Here the id in question belongs to the card within the column. The copy of the column itself
    // gets a fresh id, so the check has to reach the descendants.
    const originalElementId = seed.add('COLUMN', eve.homeId);
    const descendants = [{ originalElementId: seed.add('CARD', originalElementId), newElementId }];
    const newElementLocation = onCanvas(eve.homeId);
    return {
      type: 'ELEMENT_DUPLICATE_CONTENTS',
      elements: [{ originalElementId, newElementId: newId(), newElementLocation, descendants }],
    };
  },
};

// The callback takes each entry as one array, because it.for does not spread it, and the scene
// comes second.
it.for(Object.entries(WAYS))(
  'lets nobody name a new %s as another window, or the service, may name its next',
  async ([_name, makeWith], { scene }) => {
    const { ann, eve, homeId, stores } = scene;
    const [annsClientId, evesClientId] = [await openWindow(scene, ann), await openWindow(scene, eve)];
    // Shows that Ann's client id works for herself before others try it.
    expect(await ann.send(create(createElementId(annsClientId, 1), homeId))).toEqual({ status: 200 });

    // The service has named a few elements in this second.
    const takeNext = (clientId: string) => eve.send(makeWith(scene, createElementId(clientId, 1000)));
    const refused = { status: 403, code: 'FOREIGN_ID' };
    expect(await takeNext(annsClientId)).toMatchObject(refused);
    // An id that the service has just made yields the service's own client id.
    expect(await takeNext(getClientId(stores.ids.nextElementId()))).toMatchObject(refused);
    expect(await takeNext(evesClientId)).toEqual({ status: 200 });
    // Number 1001 is still unused, so the refusal is about whose client id it is and not about a
    // taken id.
    expect(await ann.send(create(createElementId(evesClientId, 1001), homeId))).toMatchObject(refused);
    // This is the number that Eve was refused with, so her attempt has not used it up.
    expect(await ann.send(create(createElementId(annsClientId, 1000), homeId))).toEqual({ status: 200 });
  },
);

it('hands out client ids of which none tells another', async ({ scene }) => {
  const clientIds = [await openWindow(scene, scene.eve), await openWindow(scene, scene.ann)];
  // Comparing only the first four characters is stricter than comparing whole ids: two that differ
  // merely at the end would fail.
  expect(new Set(clientIds.map((clientId) => clientId.slice(0, 4))).size).toBe(2);
});

it('lets whoever has deleted an element bring it back, whoever has made it', async ({ scene }) => {
  const { ann, bob, boardId, stored } = scene;
  const id = createElementId(await openWindow(scene, ann), 1);
  await ann.send(create(id, boardId));
  // Bob deletes what Ann has made, so the id he sends next comes from her window and not from his.
  await bob.send(remove(id));
  expect(stored(id)?.location?.section).toBe('DELETED');

  expect(await bob.send(create(id, boardId))).toEqual({ status: 200 });
  // The element is back on the canvas, so the create has restored the deleted one.
  expect(stored(id)?.location?.section).toBe('CANVAS');
});

it('keeps the client ids of a deleted account from everybody', async ({ scene }) => {
  const { bob, eve, request } = scene;
  const clientId = await openWindow(scene, bob);
  // Bob uses his client id once, so that an element with it has existed before the account goes.
  await bob.send(create(createElementId(clientId, 1), bob.homeId));
  await request(CURRENT_USER_ROUTE, { method: 'DELETE', token: bob.token, body: { password: bob.password } });
  // Number 2 was never used, so it is the client id that stays closed to Eve, even on her own
  // board.
  expect(await eve.send(create(createElementId(clientId, 2), eve.homeId))).toMatchObject({ code: 'FOREIGN_ID' });
});
