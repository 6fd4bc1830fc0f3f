import { expect } from 'vitest';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getContentDiff } from '#common/utils/editor/contentDiff/jsonDiffUtil.ts';
import { batch, create, inTrash, it, move, onCanvas, remove, update } from '#server/testing/sharedBoard.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';

it('writes people, access and its own content keys itself', async ({ scene: { ann, bob, boardId, newId, stored } }) => {
  const id = newId();
  const claims = {
    acl: { [bob.userId]: 31 },
    meta: { creator: ann.userId, rootBoardType: 'WORKSPACE', versionId: 'b-1' },
  };
  await bob.send({ ...create(id, boardId, 'BOARD', { title: 'Plan', published: true }), ...claims });
  await bob.send(update(id, { isPublicTemplate: true, hasClones: true, color: null }));

  const acl = { [ann.userId]: 31 };
  expect([stored(id)?.content, stored(id)?.acl]).toEqual([{ title: 'Plan', color: null }, acl]);
  expect(stored(id)?.meta).toMatchObject({ creator: bob.userId, versionId: 'b-1' });
  expect(stored(id)?.meta?.rootBoardType).toBeUndefined();
  expect(await bob.take()).toMatchObject([{ type: 'ELEMENT_UPDATE_ACL', id, acl }]);
});

it('deletes contents too, takes repeats, and makes a deleted element anew', async ({ scene }) => {
  const { ann, boardId, newId, stored, removeWhole } = scene;
  const [columnId, childId] = [newId(), newId()];
  const createColumn = create(columnId, boardId, 'COLUMN', { title: 'first' });
  await ann.send(batch(createColumn, create(childId, columnId), update(columnId, { title: 'second' }), createColumn));
  expect(stored(columnId)?.content?.title).toBe('second');

  const removeColumn = removeWhole(columnId);
  expect(await ann.send(batch(removeColumn, removeColumn, update(childId, { color: 'red' })))).toMatchObject({
    status: 200,
  });
  expect([stored(childId)?.location?.section, stored(childId)?.content]).toEqual(['DELETED', {}]);

  await ann.send(createColumn);
  expect(stored(columnId)).toMatchObject({ location: { section: 'CANVAS' }, content: { title: 'first' } });
});

it('keeps boards in a tree that only their holders can change', async ({ scene }) => {
  const { ann, bob, homeId, boardId, seed } = scene;
  const innerId = seed.add('BOARD', seed.add('COLUMN', boardId));

  expect(await ann.send(move(boardId, onCanvas(innerId)))).toMatchObject({ status: 400 });
  expect(await ann.send(move(boardId, inTrash(boardId)))).toMatchObject({ status: 400 });
  expect(await ann.send(remove(homeId))).toMatchObject({ status: 403 });
  expect(await bob.send(move(boardId, onCanvas(bob.homeId)))).toMatchObject({ status: 403 });
  expect(await bob.send(remove(boardId))).toMatchObject({ status: 403 });
});

it('leaves a note where somebody has put it, though a push that knew it elsewhere comes later', async ({ scene }) => {
  const { ann, bob, boardId, seed, stored } = scene;
  const id = seed.add('CARD', boardId, { location: onCanvas(boardId) as StoredElement['location'] });
  const push = (from: number, to: number) => ({
    type: 'ELEMENT_MOVE_MULTI',
    moveOperation: 'COLLISION',
    moves: [{ id, autoPush: true, from: onCanvas(boardId, from), location: onCanvas(boardId, to) }],
  });

  await ann.send(move(id, onCanvas(boardId, 40)));
  await bob.take();
  await bob.send(push(0, 3));
  expect([stored(id)?.location?.position?.x, await ann.take()]).toEqual([40, []]);

  await bob.send(push(40, 43));
  expect(stored(id)?.location?.position?.x).toBe(43);
});

it('leaves the owner a way to a board that an editor takes home', async ({ scene }) => {
  const { ann, bob, homeId, boardId, seed, stored } = scene;
  const columnId = seed.add('COLUMN', boardId);
  await bob.send({ type: 'ELEMENT_SET_TYPE', id: columnId, elementType: 'BOARD' });
  await bob.send(move(columnId, onCanvas(bob.homeId)));

  expect(stored(columnId)?.acl).toEqual({ [ann.userId]: 31 });
  expect((await ann.take()).at(-1)).toMatchObject({
    type: 'ELEMENT_CREATE',
    location: { parentId: homeId, section: 'INBOX' },
    content: { linkTo: columnId },
  });
});

it('has everybody load what was put into a board that turns back into a column', async ({ scene }) => {
  const { ann, bob, boardId, seed } = scene;
  const innerId = seed.add('BOARD', boardId);
  seed.add('CARD', innerId);
  await ann.send({ type: 'ELEMENT_SET_TYPE', id: innerId, elementType: 'COLUMN' });
  for (const client of [ann, bob])
    expect(await client.take()).toContainEqual(expect.objectContaining({ type: 'ELEMENT_FORCE_LOAD', id: boardId }));
});

it('applies updates whatever their version', async ({ scene }) => {
  const { ann, noteId, stored } = scene;
  const meta = { modifiedVersionId: 'a-1', versionId: 'a-2' };
  await ann.send(batch(update(noteId, { title: 'x' }, { meta }), update(noteId, { caption: 'y' }, { meta })));
  expect(stored(noteId)).toMatchObject({ content: { title: 'x', caption: 'y' }, meta: { versionId: 'a-2' } });

  await ann.send(update(noteId, { title: 'z' }));
  expect(stored(noteId)?.meta?.versionId).toBe('server-3');
});

it('patches a text with a difference, and tells a refused writer how to go on', async ({ scene }) => {
  const { ann, bob, noteId, stored } = scene;
  function diff(from: string, to: string, modifiedVersionId: string, versionId: string) {
    const changes = { textContent: getContentDiff(toText(from), toText(to)) };
    return { type: 'ELEMENT_DIFF_UPDATE', id: noteId, changes, meta: { modifiedVersionId, versionId } };
  }
  await ann.send(update(noteId, { textContent: toText('Oak') }, { meta: { versionId: 'a-1' } }));
  await bob.take();

  const first = diff('Oak', 'Ash', 'a-1', 'a-2');
  expect(await ann.send(first)).toEqual({ status: 200 });
  expect(await bob.take()).toMatchObject([first]);

  const refusal = { status: 409, error: true, name: 'ElementDiffUpdateError' };
  expect(await bob.send(diff('Oak', 'Elm', 'a-1', 'b-2'))).toEqual(refusal);
  expect(await ann.send(diff('Oak', 'Fir', 'a-1', 'a-2'))).toEqual({ ...refusal, code: 'IGNORE_CHANGE' });
  expect(stored(noteId)).toMatchObject({ content: { textContent: toText('Ash') }, meta: { versionId: 'a-2' } });
});

it('lets a commenter react and start threads, and nothing else', async ({ scene }) => {
  const { ann, bob, boardId, noteId, seed, stored, newId } = scene;
  seed.grant(boardId, bob.userId, 9);
  const reactionLatest = { emojiCode: '1F44D', userId: ann.userId };
  const react = (updateType: string, changes = {}, fields = {}) =>
    update(noteId, { reactions: [], ...changes }, { updateType, reactionLatest, ...fields });

  await ann.send(react('REACTION'));
  await bob.send(batch(react('REACTION'), react('REACTION')));
  expect(stored(noteId)?.content?.reactions).toMatchObject([{ userId: ann.userId }, { userId: bob.userId }]);
  await bob.send(react('TOGGLE_REACTION'));
  expect((await ann.take()).at(-1)).toMatchObject({ updates: [{ changes: { reactions: [{ userId: ann.userId }] } }] });

  const threadId = newId();
  expect(await bob.send(create(threadId, boardId, 'COMMENT_THREAD'))).toEqual({ status: 200 });
  for (const action of [
    react('REACTION', { textContent: 'x' }),
    react('REACTION', {}, { location: inTrash(boardId) }),
    { type: 'ELEMENT_FORCE_LOAD', id: threadId },
    { type: 'ELEMENT_SET_TYPE', id: threadId, elementType: 'CARD' },
    { type: 'ELEMENT_SET_TYPE', id: noteId, elementType: 'COMMENT_THREAD' },
  ]) {
    expect(await bob.send(action), JSON.stringify(action)).toMatchObject({ status: 403 });
  }
});

it('keeps a board and all that lies on it within the canvas, and tells the sender', async ({ scene }) => {
  const { ann, bob, boardId, newId, stored } = scene;
  const id = newId();
  const far = { x: 1e7, y: -1e7 };
  const location = { parentId: boardId, section: 'CANVAS', position: far };
  const inBounds = { x: 10_000, y: -500 };
  const isLoadedAnew = expect.objectContaining({ type: 'ELEMENT_FORCE_LOAD' });

  for (const action of [{ ...create(id, boardId), location }, move(id, location), update(id, {}, { location })]) {
    await bob.send(action);
    expect(stored(id)?.location?.position).toEqual(inBounds);
    expect(await bob.take()).toContainEqual(isLoadedAnew);
    expect(JSON.stringify(await ann.take())).not.toContain('10000000');
    await bob.send(move(id, onCanvas(boardId, 4)));
  }
  await ann.take();

  await bob.send(update(boardId, { canvasOrigin: far }));
  const changes = { canvasOrigin: { x: 0, y: -500 } };
  expect(stored(boardId)?.content).toMatchObject(changes);
  expect(await bob.take()).toMatchObject([{ updates: [{ changes }] }]);
  expect(await ann.take()).toMatchObject([{ updates: [{ changes }] }]);
});

it('shares an original through its clone, in both directions, and nothing beside it', async ({ scene }) => {
  const { ann, bob, eve, homeId, boardId, noteId, secretId, seed, stored, request } = scene;
  await ann.send({ type: 'ELEMENT_CONVERT_TO_CLONE', id: noteId, originalElementId: secretId });
  expect(stored(noteId)?.content).toEqual({ linkTo: secretId });
  await Promise.all([ann.take(), bob.take()]);

  const throughClone = { isCloneUpdate: true, cloneId: noteId };
  await bob.send(update(secretId, { textContent: 'from Bob' }, throughClone));
  await ann.send(update(secretId, { title: 'from Ann' }));
  expect(await ann.take()).toMatchObject([{ updates: [{ id: secretId, changes: { textContent: 'from Bob' } }] }]);
  expect(await bob.take()).toMatchObject([{ updates: [{ changes: { title: 'from Ann' } }], activity: { boardId } }]);

  await bob.send(update(noteId, { linkTo: seed.add('CARD', homeId) }));
  expect(stored(noteId)?.content?.linkTo).toBe(secretId);
  const takeAway = update(secretId, {}, { ...throughClone, location: onCanvas(boardId) });
  expect(await bob.send(takeAway)).toMatchObject({ status: 403 });

  const { body } = await request(`elements/${secretId}/clones`, bob);
  expect(body).toMatchObject({
    validInstanceCount: 2,
    reachableInstanceIds: [noteId],
    reachableInstanceBoardIds: [boardId],
  });
  expect(body).not.toHaveProperty(['elements', secretId, 'location']);
  expect((await request(`elements/${secretId}/clones`, eve)).status).toBe(403);
});

it.for(['a new clone', 'a copy that becomes one'])(
  'leaves %s the text of an original that has just been deleted',
  async (way, { scene }) => {
    const { ann, bob, boardId, noteId, stored, newId, removeWhole } = scene;
    const id = newId();
    if (way !== 'a new clone') await bob.send(create(id, boardId));
    await ann.send(removeWhole(noteId));
    await bob.take();

    const clone =
      way === 'a new clone'
        ? create(id, boardId, 'CLONE', { linkTo: noteId })
        : { type: 'ELEMENT_CONVERT_TO_CLONE', id, originalElementId: noteId };
    expect(await bob.send(clone)).toEqual({ status: 200 });
    expect(stored(id)).toMatchObject({ elementType: 'CARD', content: { textContent: 'shared' } });
    expect(await bob.take()).toContainEqual(expect.objectContaining({ type: 'ELEMENT_FORCE_LOAD', id: boardId }));
  },
);

it('keeps the text of a copy when that of its original has been erased', async ({ scene }) => {
  const { ann, boardId, noteId, stores, stored, newId, removeWhole } = scene;
  const id = newId();
  await ann.send(batch(create(id, boardId, 'CARD', { textContent: 'shared' }), removeWhole(noteId)));
  const original = stored(noteId);
  if (original) stores.elements.save({ ...original, content: undefined });
  const conversion = { type: 'ELEMENT_CONVERT_TO_CLONE', id, originalElementId: noteId };
  expect(await ann.send(conversion)).toMatchObject({ status: 400 });
  expect(stored(id)?.content).toEqual({ textContent: 'shared' });
});

it('tells who may only read of what was changed in the trash, as soon as it comes out', async ({ scene }) => {
  const { ann, bob, eve, seed, boardId, newId } = scene;
  seed.grant(boardId, eve.userId, 1);
  const [columnId, noteId] = [newId(), newId()];
  await ann.send(create(columnId, boardId, 'COLUMN'));
  await ann.send(create(noteId, columnId, 'CARD', { textContent: 'old' }));
  await ann.send(move(columnId, inTrash(boardId)));
  await Promise.all([bob, eve].map((client) => client.take()));

  await ann.send(update(noteId, { textContent: 'new' }));
  expect(await eve.take()).toEqual([]);
  await bob.take();
  await ann.send(move(columnId, onCanvas(boardId)));
  expect(await eve.take()).toMatchObject([
    { type: 'ELEMENT_MOVE_MULTI' },
    { updates: [{ id: columnId }, { id: noteId, changes: { textContent: 'new' } }], remote: true },
  ]);
  expect(await bob.take()).toMatchObject([{ type: 'ELEMENT_MOVE_MULTI' }]);
});

it('keeps hasClones true exactly while a clone is in use', async ({ scene }) => {
  const { ann, boardId, noteId, seed, stored, newId } = scene;
  const [innerId, cloneId] = [seed.add('BOARD', boardId), newId()];
  const revert = {
    type: 'ELEMENT_CONVERT_TO_CLONE_REVERT',
    clonedElementId: cloneId,
    clonedElementOriginalType: 'CARD',
  };

  for (const [action, hasClones] of [
    [create(cloneId, innerId, 'CLONE', { linkTo: noteId }), true],
    [move(innerId, inTrash(boardId)), false],
    [move(innerId, onCanvas(boardId)), true],
    [revert, false],
    [{ type: 'ELEMENT_CONVERT_TO_CLONE', id: cloneId, originalElementId: noteId }, true],
    [remove(innerId), false],
  ] as const) {
    await ann.send(action);
    expect(stored(noteId)?.content?.hasClones, JSON.stringify(action)).toBe(hasClones);
    expect(await ann.take()).toMatchObject([{ updates: [{ id: noteId, changes: { hasClones } }] }]);
  }
});

it('brings originals back without the clones that have taken over their text', async ({ scene }) => {
  const { ann, bob, boardId, newId, stored, removeWhole } = scene;
  const [columnId, ...ids] = [newId(), newId(), newId(), newId(), newId()];
  const [originalIds, cloneIds] = [ids.slice(0, 2), ids.slice(2)];
  await ann.send(create(columnId, boardId, 'COLUMN'));
  for (const [index, id] of originalIds.entries()) {
    await ann.send(create(id, columnId, 'CARD', { textContent: id }));
    await ann.send(create(cloneIds[index] ?? '', boardId, 'CLONE', { linkTo: id }));
  }
  await bob.take();

  await ann.send(removeWhole(columnId));
  expect((await bob.take()).filter(({ type }) => type === 'ELEMENT_FORCE_LOAD')).toHaveLength(1);
  await ann.send(create(columnId, boardId, 'COLUMN'));
  expect(cloneIds.map((id) => stored(id)?.content?.textContent)).toEqual(originalIds);
  expect(originalIds.map((id) => stored(id)?.content?.hasClones)).toEqual([false, false]);
});

it.for(['COLUMN', 'BOARD'] as const)(
  'brings back with a %s what was deleted with it, and nothing else',
  async (type, { scene }) => {
    const { ann, bob, boardId, newId, stored, removeWhole } = scene;
    const [id, listId, taskId, goneId] = [newId(), newId(), newId(), newId()];
    const contents = [create(listId, id, 'TASK_LIST'), create(taskId, listId, 'TASK'), create(goneId, id)];
    await ann.send(batch(create(id, boardId, type), ...contents, remove(goneId)));
    const picture = () => [id, listId, taskId, goneId].map((each) => [stored(each)?.location, stored(each)?.acl]);
    const before = picture();

    await ann.send(removeWhole(id));
    await bob.take();
    await ann.send(create(id, boardId, type));

    expect(picture()).toEqual(before);
    expect(await bob.take()).toMatchObject([
      { type: 'ELEMENT_CREATE', id },
      { type: 'ELEMENT_FORCE_LOAD', id: type === 'BOARD' ? id : boardId },
    ]);
  },
);
