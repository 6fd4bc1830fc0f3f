import { expect } from 'vitest';
import { TRASH_ROUTE, TRASH_SHORTCUT_TARGETS_ROUTE, type TrashResponse } from '#common/api/trashApi.ts';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import { create, inTrash, it, move, onCanvas, remove, type Scene, update } from '#server/testing/sharedBoard.ts';

async function getTrash({ request }: Scene, { token }: { token: string }, query = '') {
  const { body } = await request<TrashResponse>(`${TRASH_ROUTE}?${query}`, { token });
  return { ...body, ids: Object.keys(body.elements) };
}

it('shows a trashed column with its contents to its trasher and to the other editors, while they have the right', async ({
  scene,
}) => {
  const { ann, bob, eve, seed, boardId, homeId, secretId } = scene;
  const columnId = seed.add('COLUMN', boardId);
  const childId = seed.add('CARD', columnId);
  await bob.send(move(columnId, inTrash(boardId)));
  await ann.send(move(secretId, inTrash(homeId)));

  const getBothTabs = async (user: typeof ann) => [
    (await getTrash(scene, user)).ids,
    (await getTrash(scene, user, 'other-users=true')).ids,
  ];
  expect(await getBothTabs(ann)).toEqual([[secretId], [columnId, childId]]);
  expect(await getBothTabs(bob)).toEqual([[columnId, childId], []]);
  expect(await getBothTabs(eve)).toEqual([[], []]);

  seed.grant(boardId, bob.userId, 1);
  await scene.request(TRASH_ROUTE, { token: bob.token, method: 'DELETE' });
  expect(await getBothTabs(bob)).toEqual([[], []]);
  expect(scene.stored(columnId)?.location?.section).toBe('TRASH');
});

it('keeps what others have thrown away from who edits the board by its link alone', async ({ scene }) => {
  const { ann, eve, seed, boardId, noteId } = scene;
  const ownId = seed.add('CARD', boardId);
  const innerId = seed.add('BOARD', boardId);
  const inInnerId = seed.add('CARD', innerId);
  const { stores } = scene;
  const tokens = await stores.permissionTokens.issue(seed.publish(boardId, { value: 15 }));
  const read = async (route: string) => {
    const { body } = await scene.request<TrashResponse>(`${route}&tokens=${tokens}`, { token: eve.token });
    const elements = Object.values(body.elements ?? {}).filter(({ elementType }) => elementType !== 'SKELETON');
    return elements.map(({ _id }) => _id).filter((id) => [noteId, ownId, innerId, inInnerId].includes(id));
  };
  await read(`elements/boards?ids=${boardId}`);
  await ann.send(move(noteId, inTrash(boardId)));
  await ann.send(move(innerId, inTrash(boardId)));
  await eve.send(move(ownId, inTrash(boardId)));

  expect(await read(`${TRASH_ROUTE}?other-users=true`)).toEqual([]);
  expect(await read(`${TRASH_ROUTE}?other-users=true&query=shared`)).toEqual([]);
  expect(await read(`${TRASH_ROUTE}?`)).toEqual([ownId]);
  expect(await read(`elements?ids=${noteId},${ownId},${innerId},${inInnerId}`)).toEqual([ownId]);
  expect(await read(`elements/boards?ids=${boardId}&afterTimestamp=1`)).toEqual([ownId]);
  expect(await read(`elements/boards?ids=${innerId}&afterTimestamp=1`)).toEqual([]);

  const stolen = [noteId, innerId, inInnerId];
  const places = stolen.map((id) => scene.stored(id)?.location);
  for (const id of stolen) {
    for (const location of [onCanvas(boardId), inTrash(boardId)]) await eve.send(move(id, location));
    await eve.send({ ...remove(id), knownWork: getWork(scene.stored(id)) });
  }
  expect((await eve.send(create(scene.newId(), boardId, 'CLONE', { linkTo: noteId }))).status).toBe(403);
  expect(stolen.map((id) => scene.stored(id)?.location)).toEqual(places);

  const takenId = seed.add('BOARD', boardId, { acl: { [ann.userId]: 31 } });
  const wasteIds = [seed.add('CARD', takenId), seed.add('BOARD', takenId)];
  for (const id of wasteIds) await ann.send(move(id, inTrash(takenId)));
  await eve.send(move(takenId, onCanvas(eve.homeId)));
  const { body } = await scene.request<TrashResponse>(`elements/boards?ids=${takenId}&afterTimestamp=1`, {
    token: eve.token,
  });
  expect(Object.keys(body.elements)).toContain(takenId);
  expect(wasteIds.filter((id) => id in body.elements)).toEqual([]);
});

it('keeps a board in the trash of somebody else’s board from who only edits the one around that', async ({ scene }) => {
  const { bob, eve, seed, boardId, request } = scene;
  const evesId = seed.add('BOARD', boardId, { acl: { [eve.userId]: 31 } });
  const wasteId = seed.add('BOARD', evesId);
  const noteId = seed.add('CARD', wasteId);
  const canRead = async (id: string) => {
    const { body } = await request<TrashResponse>(`elements?ids=${id}`, { token: bob.token });
    return body.elements[id]?.elementType !== 'SKELETON';
  };
  expect(await canRead(noteId)).toBe(true);
  await eve.send(move(wasteId, inTrash(evesId)));
  expect([await canRead(wasteId), await canRead(noteId)]).toEqual([false, false]);
});

it('tells readers nothing by a synced copy in the trash, and all that they have missed once it is back', async ({
  scene,
}) => {
  const { ann, eve, seed, boardId, secretId, newId } = scene;
  seed.grant(boardId, eve.userId, 1);
  const cloneId = newId();
  await ann.send(create(cloneId, boardId, 'CLONE', { linkTo: secretId }));
  const hear = async (...actions: object[]) => {
    await eve.take();
    for (const action of actions) await ann.send(action);
    return JSON.stringify(await eve.take());
  };
  expect(await hear(update(secretId, { textContent: 'first' }))).toContain('first');
  expect(await hear(move(cloneId, inTrash(boardId)), update(secretId, { textContent: 'second' }))).not.toContain(
    'second',
  );
  expect(await hear(move(cloneId, onCanvas(boardId)))).toContain('second');
});

it('says of the board behind a shortcut in the trash that it is closed, or gone', async ({ scene }) => {
  const { bob, seed, boardId, homeId } = scene;
  for (const linkTo of [seed.add('BOARD', homeId), 'gone']) {
    await bob.send(move(seed.add('ALIAS', boardId, { content: { linkTo } }), inTrash(boardId)));
    expect((await getTrash(scene, bob)).elements[linkTo]).toEqual({ _id: linkTo, elementType: 'SKELETON' });
  }
});

it('never ends a page among elements that were trashed together', async ({ scene }) => {
  const { ann, seed, boardId } = scene;
  const trashAt = (addedDate: number) =>
    seed.add('CARD', boardId, {
      location: { parentId: `${boardId}-trash`, section: 'TRASH', position: { addedDate, addedBy: ann.userId } },
    });
  for (let index = 0; index < 60; index++) trashAt(index < 40 ? 30 : 20);
  const oldestId = trashAt(10);

  const first = await getTrash(scene, ann);
  expect([first.ids.length, first.hasMore]).toEqual([60, true]);
  expect(await getTrash(scene, ann, `before=${first.earliestTimestamp}`)).toMatchObject({
    ids: [oldestId],
    hasMore: false,
  });
});

it('finds the old, what lies in a column and what a comment says, and answers nothing else', async ({ scene }) => {
  const { ann, bob, seed, stores, boardId } = scene;
  const trashedAt = (addedDate: number) => ({
    parentId: `${boardId}-trash`,
    section: 'TRASH' as const,
    position: { addedDate, addedBy: ann.userId },
  });
  const content = { textContent: 'Two café chairs' };
  const columnId = seed.add('COLUMN', boardId, { location: trashedAt(1) });
  const cardId = seed.add('CARD', columnId, { content });
  for (let index = 0; index < 60; index++) seed.add('CARD', boardId, { location: trashedAt(10 + index) });

  expect(await getTrash(scene, ann, 'query=CAFE chair')).toMatchObject({ ids: [columnId, cardId], hasMore: false });
  expect(await getTrash(scene, ann, 'query=cafe table')).toMatchObject({ ids: [], hasMore: false });
  expect((await getTrash(scene, bob, 'query=cafe')).ids).toEqual([]);

  const threadId = seed.add('COMMENT_THREAD', boardId, { location: trashedAt(2) });
  const comment = { _id: `C-${threadId}`, threadId, userId: ann.userId, text: 'Which café?', createdAt: 1 };
  stores.comments.save({ comment, isDeleted: false });
  expect((await getTrash(scene, ann, 'query=which cafe')).ids).toEqual([threadId]);
  stores.comments.save({ comment, isDeleted: true });
  expect((await getTrash(scene, ann, 'query=which cafe')).ids).toEqual([]);
});

it('empties only the own trash, contents included, and tells those who may know', async ({ scene }) => {
  const { ann, annElsewhere, bob, eve, seed, stored, boardId, homeId, noteId, secretId } = scene;
  const innerId = seed.add('BOARD', boardId);
  const [deepId, deepTrashedId] = [seed.add('CARD', innerId), seed.add('CARD', innerId)];
  await ann.send(move(deepTrashedId, inTrash(innerId)));
  await ann.send(move(innerId, inTrash(boardId)));
  await ann.send(move(secretId, inTrash(homeId)));
  await bob.send(move(noteId, inTrash(boardId)));
  await Promise.all(scene.clients.map((client) => client.take()));

  await scene.request(TRASH_ROUTE, { token: ann.token, method: 'DELETE' });

  const sections = [innerId, deepId, deepTrashedId, secretId, noteId].map((id) => stored(id)?.location?.section);
  expect(sections).toEqual(['DELETED', 'DELETED', 'DELETED', 'DELETED', 'TRASH']);
  const heardOf = async (client: typeof ann) => {
    const heard = JSON.stringify(await client.take());
    return [innerId, secretId].filter((id) => heard.includes(id));
  };
  expect(await Promise.all([annElsewhere, bob, eve].map(heardOf))).toEqual([[innerId, secretId], [innerId], []]);
});

it('lets others work while it empties a large trash, and keeps what they restore meanwhile', async ({ scene }) => {
  const { ann, bob, seed, stored, stores, boardId, request } = scene;
  const ids = stores.db.transaction(() =>
    Array.from({ length: 1500 }, (_, index) =>
      seed.add('CARD', boardId, {
        location: {
          parentId: `${boardId}-trash`,
          section: 'TRASH',
          position: { addedDate: 5000 - index, addedBy: ann.userId },
        },
      }),
    ),
  );
  const lastId = ids.at(-1) ?? '';
  const emptied = request(TRASH_ROUTE, { token: ann.token, method: 'DELETE' });
  while (stored(ids[0] ?? '')?.location?.section !== 'DELETED') await new Promise(setImmediate);
  expect(await bob.send(move(lastId, onCanvas(boardId)))).toEqual({ status: 200 });
  expect(stored(ids.at(-2) ?? '')?.location?.section).toBe('TRASH');

  expect((await emptied).status).toBe(200);
  const kept = ids.filter((id) => stored(id)?.location?.section !== 'DELETED');
  expect(kept).toEqual([lastId]);
});

it('lets others work while a board with much on it goes, of which nobody can bring back a part', async ({ scene }) => {
  const { ann, bob, seed, stored, stores, boardId, noteId, request } = scene;
  const archiveId = seed.add('BOARD', boardId);
  const innerId = seed.add('BOARD', seed.add('COLUMN', archiveId));
  const ids = stores.db.transaction(() => Array.from({ length: 1500 }, () => seed.add('CARD', innerId)));
  await ann.send(move(archiveId, inTrash(boardId)));
  const isDeleted = (id: string) => stored(id)?.location?.section === 'DELETED';

  const emptied = request(TRASH_ROUTE, { token: ann.token, method: 'DELETE' });
  while (!isDeleted(ids[0] ?? '')) await new Promise(setImmediate);
  expect(await bob.send(update(noteId, { textContent: convertSimpleStringToTiptapContent('Milk') }))).toEqual({
    status: 200,
  });
  expect(isDeleted(archiveId)).toBe(true);
  expect(ids.every(isDeleted)).toBe(false);
  expect((await emptied).status).toBe(200);
  expect([innerId, ...ids].every(isDeleted)).toBe(true);
  const together = stores.db.all('SELECT 1 FROM deletions WHERE deleted_with = ?', archiveId);
  expect(together).toHaveLength(ids.length + 2);
});

it('tells who writes into a note that has been deleted, and not yet while it lies in the trash', async ({ scene }) => {
  const { ann, bob, seed, boardId } = scene;
  const columnId = seed.add('COLUMN', boardId);
  const noteId = seed.add('CARD', columnId);
  const write = update(noteId, { textContent: convertSimpleStringToTiptapContent('Milk') });

  expect(await bob.send(write)).toEqual({ status: 200 });
  await ann.send(move(columnId, inTrash(boardId)));
  expect(await bob.send(write)).toEqual({ status: 200 });
  await scene.request(TRASH_ROUTE, { token: ann.token, method: 'DELETE' });
  expect(await bob.send(write)).toEqual({ status: 200, buriedIds: [noteId] });
});

it('tells who writes by a link into what somebody else has put into the trash', async ({ scene }) => {
  const { ann, eve, seed, stores, boardId, noteId } = scene;
  const ownId = seed.add('CARD', boardId);
  const tokens = [await stores.permissionTokens.issue(seed.publish(boardId, { value: 15 }))];
  await eve.send({ type: 'USER_NAVIGATE', newBoardId: boardId, tokens });
  await ann.send(move(noteId, inTrash(boardId)));
  await eve.send(move(ownId, inTrash(boardId)));

  const write = (id: string) => update(id, { textContent: convertSimpleStringToTiptapContent('Milk') });
  expect(await eve.send(write(noteId))).toEqual({ status: 200, buriedIds: [noteId] });
  expect(await eve.send(write(ownId))).toEqual({ status: 200 });
  // A synced copy still shows them.
  seed.add('CLONE', eve.homeId, { content: { linkTo: noteId } });
  expect(await eve.send(write(noteId))).toEqual({ status: 200 });
});

it('tells who writes into a to-do that has been removed, since no trash lists it', async ({ scene }) => {
  const { ann, bob, seed, boardId } = scene;
  const taskId = seed.add('TASK', seed.add('TASK_LIST', boardId));
  const subtaskId = seed.add('TASK', taskId);
  await ann.send(move(taskId, inTrash(boardId)));
  for (const id of [taskId, subtaskId]) {
    const write = update(id, { textContent: convertSimpleStringToTiptapContent('Milk') });
    expect(await bob.send(write)).toEqual({ status: 200, buriedIds: [id] });
  }
});

it('names the boards that would be deleted from under a shortcut, but none that is closed', async ({ scene }) => {
  const { ann, bob, seed, boardId, homeId } = scene;
  const outerId = seed.add('BOARD', boardId);
  const [linkedId, unlinkedId] = ['Pond', 'Hill'].map((title) => seed.add('BOARD', outerId, { content: { title } }));
  seed.add('ALIAS', bob.homeId, { content: { linkTo: linkedId } });
  seed.add('ALIAS', outerId, { content: { linkTo: unlinkedId } });
  const closedId = seed.add('BOARD', outerId, { content: { title: 'Secret' }, acl: { [ann.userId]: 0 } });
  seed.add('ALIAS', bob.homeId, { content: { linkTo: closedId } });
  await ann.send(move(outerId, inTrash(homeId)));

  const { body } = await scene.request(TRASH_SHORTCUT_TARGETS_ROUTE, { token: ann.token });
  expect(body).toEqual({ boards: [{ id: linkedId, title: 'Pond' }] });
});

it('leaves the synced copies of a note that goes with the trash their text, and in step with each other', async ({
  scene,
}) => {
  const { ann, bob, seed, stored, boardId, homeId, secretId } = scene;
  const addClone = (parentId: string) =>
    seed.add('CLONE', parentId, { content: { linkTo: secretId, width: 9 }, meta: { creator: ann.userId } });
  const [trashedId, foreignId, keptId, laterId] = [boardId, bob.homeId, homeId, boardId].map(addClone);
  await ann.send(move(secretId, inTrash(homeId)));
  await bob.send(move(trashedId, inTrash(boardId)));

  await scene.request(TRASH_ROUTE, { token: ann.token, method: 'DELETE' });

  expect(stored(keptId)).toMatchObject({ elementType: 'CARD', content: { textContent: 'secret', hasClones: true } });
  for (const id of [foreignId, laterId, trashedId]) {
    expect(stored(id)).toMatchObject({ elementType: 'CLONE', content: { linkTo: keptId, width: 9 } });
  }
});

it('notes of hundreds of originals that their synced copies have gone with a board, and come back with it', async ({
  scene,
}) => {
  const { ann, homeId, seed, stores, stored } = scene;
  const boardId = seed.add('BOARD', homeId);
  const ids = stores.db.transaction(() =>
    Array.from({ length: 600 }, () => {
      const id = seed.add('CARD', homeId, { content: { hasClones: true } });
      seed.add('CLONE', boardId, { content: { linkTo: id }, meta: { creator: ann.userId } });
      return id;
    }),
  );
  const countMarked = () => ids.filter((id) => stored(id)?.content?.hasClones).length;
  for (const [place, count] of [
    [inTrash(homeId), 0],
    [onCanvas(homeId), 600],
  ] as const) {
    expect(await ann.send(move(boardId, place))).toEqual({ status: 200 });
    await expect.poll(countMarked).toBe(count);
  }
});

it('spares the boards that its owner may not delete by themselves, and brings them home', async ({ scene }) => {
  const { ann, bob, eve, seed, stored, request, boardId, homeId } = scene;
  const { userId: readerId, token: readerToken } = await scene.signUp();
  for (const [id, value] of [
    [readerId, 1],
    [eve.userId, 15],
  ] as const)
    seed.grant(boardId, id, value);
  const columnId = seed.add('COLUMN', boardId);
  const openId = seed.add('BOARD', columnId, { acl: { [ann.userId]: 31 } });
  const closedTo = (value: number, ownerId = ann.userId) => ({ acl: { [ownerId]: 31, [bob.userId]: value } });
  const closedId = seed.add('BOARD', columnId, closedTo(-(2 ** 31)));
  const deepId = seed.add('BOARD', openId, closedTo(1));
  const insideId = seed.add('BOARD', closedId);
  const evesId = seed.add('BOARD', openId, closedTo(0, eve.userId));
  const shortcutPlace = onCanvas(eve.homeId, 7);
  const shortcut = { location: shortcutPlace as never, content: { linkTo: evesId } };
  const shortcutId = seed.add('ALIAS', eve.homeId, shortcut);
  seed.add('ALIAS', bob.homeId, { content: { linkTo: deepId } });
  await bob.send(move(columnId, inTrash(boardId)));
  expect(stored(closedId)?.location?.parentId).toBe(columnId);
  expect((await request(TRASH_SHORTCUT_TARGETS_ROUTE, { token: bob.token })).body).toEqual({ boards: [] });

  await request(TRASH_ROUTE, { token: bob.token, method: 'DELETE' });

  expect([columnId, openId, shortcutId].map((id) => stored(id)?.location?.section)).toEqual(Array(3).fill('DELETED'));
  for (const id of [closedId, deepId])
    expect(stored(id)?.location, id).toMatchObject({ parentId: homeId, section: 'INBOX' });
  expect(stored(insideId)?.location?.parentId).toBe(closedId);
  expect(stored(evesId)?.location).toEqual(shortcutPlace);
  // Ann has no say over who comes into Eve's board, and keeps the right to read it.
  expect([closedId, deepId, evesId].map((id) => stored(id)?.acl)).toEqual([
    { [ann.userId]: 31, [eve.userId]: 15, [readerId]: 1, [bob.userId]: -(2 ** 31) },
    { [ann.userId]: 31, [eve.userId]: 15, [readerId]: 1, [bob.userId]: 1 },
    { [ann.userId]: 9, [eve.userId]: 31, [readerId]: 1, [bob.userId]: 0 },
  ]);
  const open = async (token: string) => {
    const { body } = await request<TrashResponse>(`elements/boards?ids=${closedId}`, { token });
    return Object.keys(body.elements ?? {}).includes(insideId);
  };
  expect(await Promise.all([ann, eve, { token: readerToken }, bob].map(({ token }) => open(token)))).toEqual([
    ...[true, true, true],
    false,
  ]);
});

it('brings home a shared board by itself, too, since its owner may no longer look into that trash', async ({
  scene,
}) => {
  const { ann, bob, eve, seed, boardId, stored } = scene;
  const bobsId = seed.add('BOARD', boardId, { acl: { [bob.userId]: 31, [eve.userId]: 1 } });
  seed.grant(boardId, bob.userId, -1);
  await ann.send(move(bobsId, inTrash(boardId)));
  await scene.request(TRASH_ROUTE, { token: ann.token, method: 'DELETE' });
  expect(stored(bobsId)?.location).toMatchObject({ parentId: bob.homeId, section: 'INBOX' });
});
