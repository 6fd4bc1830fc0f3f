import { expect, vi } from 'vitest';
import { create, inTrash, it, move, onCanvas, type Scene } from '#server/testing/sharedBoard.ts';
import { getOwnerId } from '../elementChanges/elementWrites.ts';

const leave = async ({ request, ann }: Scene) => {
  const body = { password: ann.password };
  expect((await request('users/me', { token: ann.token, method: 'DELETE', body })).status).toBe(200);
};

it('leaves a board to whoever can edit it, in place of their shortcut', async ({ scene }) => {
  const { ann, bob, eve, seed, boardId, noteId, stored, stores } = scene;
  const innerId = seed.add('BOARD', boardId, { acl: { [ann.userId]: 31 } });
  seed.grant(boardId, eve.userId, 9);
  const location = { parentId: bob.homeId, section: 'CANVAS', position: { x: 7, y: 0 } } as const;
  const aliasId = seed.add('ALIAS', bob.homeId, { location, content: { linkTo: boardId } });

  await leave(scene);

  expect(stored(boardId)).toMatchObject({ location, content: {} });
  expect([stored(boardId)?.acl, stored(innerId)?.acl]).toEqual([
    { [bob.userId]: 31, [eve.userId]: 9 },
    { [bob.userId]: 31 },
  ]);
  expect(stored(noteId)?.content).toEqual({ textContent: 'shared' });
  expect(stores.elements.getRow(aliasId)?.state).toBe('DELETED');
});

it('erases what nobody else can edit, with its files, and keeps what others have of it', async ({ scene }) => {
  const { ann, bob, eve, seed, stores, boardId, secretId, newId, stored } = scene;
  const store = () =>
    stores.storage.add(Buffer.from('x'), { filesOrigin: 'http://files', name: 'a', contentType: 'text/plain' });
  const [privateFile, copiedFile, avatar] = [await store(), await store(), await store()];
  const readId = seed.add('BOARD', ann.homeId, { acl: { [ann.userId]: 31, [bob.userId]: 1 } });
  const [privateFileId, copiedFileId] = [privateFile, copiedFile].map((url) =>
    seed.add('FILE', readId, { content: { file: { url } } }),
  );
  const hiddenId = seed.add('BOARD', boardId, { acl: { [ann.userId]: 31, [bob.userId]: -(2 ** 31) } });
  const evesId = seed.add('BOARD', readId, { acl: { [eve.userId]: 31 }, content: { title: 'Mine' } });
  const evesTrashedId = seed.add('BOARD', readId, {
    location: inTrash(readId),
    acl: { [eve.userId]: 31 },
    content: { title: 'Old' },
  });
  stores.users.update(ann.userId, { image: { original: avatar } });
  const cloneId = newId();
  await ann.send(create(cloneId, boardId, 'CLONE', { linkTo: copiedFileId }));
  const shared = { _id: 'shared', userId: bob.userId, type: 'SHARE', elementId: readId, timestamp: 1 } as const;
  stores.notifications.save(shared);
  stores.db.run(`INSERT INTO set_aside VALUES (?, '{"content":{"title":"secret"}}')`, readId);

  await leave(scene);

  expect(stores.notifications.getByIds(bob.userId, [shared._id])).toEqual([]);

  for (const id of [secretId, readId, privateFileId ?? '', copiedFileId ?? '', hiddenId])
    expect(stored(id)?.content, id).toBeUndefined();
  expect(stores.db.all('SELECT * FROM set_aside')).toEqual([]);
  expect([privateFile, copiedFile, avatar].map((url) => !!stores.storage.find(url))).toEqual([false, true, false]);
  expect(stored(cloneId)).toMatchObject({ elementType: 'FILE', content: { file: { url: copiedFile } } });
  expect(stored(evesId)).toMatchObject({ location: { parentId: eve.homeId }, content: { title: 'Mine' } });
  expect(stored(evesTrashedId)).toMatchObject({ location: { parentId: eve.homeId }, content: { title: 'Old' } });
});

it('leaves a board that stands on somebody else’s to them', async ({ scene }) => {
  const { ann, bob, seed, boardId, noteId, stored } = scene;
  seed.grant(bob.homeId, ann.userId, 15);
  await ann.send(move(boardId, onCanvas(bob.homeId)));

  await leave(scene);

  expect(stored(boardId)).toMatchObject({ location: onCanvas(bob.homeId), acl: { [bob.userId]: 31 } });
  expect(stored(noteId)?.content).toEqual({ textContent: 'shared' });
});

it('lets go of an account although one of its boards cannot be read', async ({ scene }) => {
  const { ann, seed, stores, secretId, stored } = scene;
  vi.spyOn(console, 'error').mockReturnValue();
  const damagedId = seed.add('BOARD', ann.homeId, { acl: { [ann.userId]: 31 } });
  stores.db.run('UPDATE elements SET record = ? WHERE id = ?', '{"_id":', damagedId);

  await leave(scene);

  expect(stored(secretId)?.content).toBeUndefined();
});

it('leaves a board to a locked account only when nobody else can edit it', async ({ scene }) => {
  const { ann, bob, eve, seed, boardId, homeId, stores } = scene;
  const onlyBobsId = seed.add('BOARD', homeId, { acl: { [ann.userId]: 31, [bob.userId]: 15 } });
  seed.grant(boardId, eve.userId, 15);
  stores.users.update(bob.userId, { isLocked: true });
  stores.history.recordEdit(bob.userId, boardId, Date.now());

  await leave(scene);

  const owners = [boardId, onlyBobsId].map((id) => getOwnerId(stores.elements, id));
  expect(owners).toEqual([eve.userId, bob.userId]);
});

it('leaves a board to nobody whose own boards others have brought there, if somebody else can edit it', async ({
  scene,
}) => {
  const { ann, bob, eve, seed, homeId, stores } = scene;
  const acl = { [ann.userId]: 31, [bob.userId]: 15 };
  const [sharedId, onlyBobsId] = [
    seed.add('BOARD', homeId, { acl: { ...acl, [eve.userId]: 15 } }),
    seed.add('BOARD', homeId, { acl }),
  ];
  for (const id of [sharedId, onlyBobsId]) seed.add('BOARD', id, { acl: { [bob.userId]: 31 } });

  await leave(scene);

  const owners = [sharedId, onlyBobsId].map((id) => getOwnerId(stores.elements, id));
  expect(owners).toEqual([eve.userId, bob.userId]);
});

it('has staff hand over what others can edit of a locked account, with a shortcut left at home', async ({ scene }) => {
  const { ann, bob, eve, seed, boardId, homeId, secretId, stored, stores } = scene;
  const addBoard = (parentId: string, acl = {}) => seed.add('BOARD', parentId, { acl: { [ann.userId]: 31, ...acl } });
  const lockedId = (await scene.signUp()).userId;
  stores.users.update(lockedId, { isLocked: true });
  stores.users.update(eve.userId, { role: 'STAFF' });
  const innerId = addBoard(boardId);
  const readId = addBoard(homeId, { [bob.userId]: 1 });
  const editedId = addBoard(readId, { [bob.userId]: 15 });
  const staying = [secretId, readId, addBoard(homeId, { [lockedId]: 15 })];
  const before = staying.map(stored);
  const ask = async (route: string) =>
    (await scene.request(`admin/users/${ann.userId}/${route}`, { token: eve.token, method: 'PUT' })).status;

  expect([await ask('hand-over'), await ask('lock'), await ask('hand-over')]).toEqual([400, 200, 200]);

  const acl = { [ann.userId]: 15, [bob.userId]: 31 };
  expect(stored(boardId)).toMatchObject({ location: { parentId: bob.homeId }, acl });
  expect(stored(innerId)).toMatchObject({ location: { parentId: boardId }, acl: { [bob.userId]: 31 } });
  expect(stores.elements.getRowsLinkingTo(boardId)).toMatchObject([{ boardId: homeId, state: 'PRESENT' }]);
  // Whoever sees the board around it still finds it there.
  expect(stored(editedId)).toMatchObject({ location: { parentId: readId }, acl });
  expect(staying.map(stored)).toEqual(before);
});
