import { expect } from 'vitest';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { create, it, move, onCanvas, type Scene, update } from '#server/testing/sharedBoard.ts';

/** Ann deletes a container with a comment or a note in it. Only then does Eve come to the board. */
async function deleteBeforeEveComes({ ann, eve, boardId, newId, seed, stores, removeWhole }: Scene, type: string) {
  const id = seed.add(type as 'BOARD', boardId);
  const textId = seed.add('CARD', type === 'COMMENT_THREAD' ? boardId : id, { content: { textContent: 'private' } });
  const comment = { _id: `cm_${newId()}`, threadId: id, userId: ann.userId, createdAt: 1, text: toText('private') };
  if (type === 'COMMENT_THREAD') stores.comments.save({ comment, isDeleted: false });
  await ann.send(removeWhole(id));
  await ann.send(removeWhole(textId));
  seed.grant(boardId, eve.userId, 15);
  return { id, textId };
}

it.for(['BOARD', 'COLUMN', 'COMMENT_THREAD'])(
  'gives a deleted %s back to nobody but who has deleted it, and only to its place',
  async (type, { scene }) => {
    const { ann, bob, eve, boardId, homeId, stored } = scene;
    const { id } = await deleteBeforeEveComes(scene, type);
    const undo = { ...create(id, boardId, type), isReturn: true };

    for (const other of [bob, eve]) {
      expect(await other.send(undo)).toEqual({ status: 200, leftOutIds: [id] });
      expect(await other.send({ ...undo, isReturn: undefined })).toEqual({ status: 200, leftOutIds: [id] });
    }
    expect(await ann.send({ ...undo, location: onCanvas(homeId) })).toEqual({ status: 200, leftOutIds: [id] });
    expect(stored(id)?.location?.section).toBe('DELETED');

    expect(await ann.send(undo)).toEqual({ status: 200 });
    expect(stored(id)?.location?.section).toBe('CANVAS');
  },
);

it('leaves an undo out whose place somebody else has deleted', async ({ scene }) => {
  const { ann, bob, boardId, seed, stored, removeWhole } = scene;
  const columnId = seed.add('COLUMN', boardId);
  const id = seed.add('CARD', columnId);
  await ann.send(removeWhole(id));
  await bob.send(removeWhole(columnId));
  expect(await ann.send({ ...create(id, columnId), isReturn: true })).toEqual({ status: 200, leftOutIds: [id] });
  expect(stored(id)?.location?.section).toBe('DELETED');
});

it('passes the text of a deleted note on to copies of those who could edit it then, and to nobody else', async ({
  scene,
}) => {
  const { bob, eve, boardId, newId, seed, stored } = scene;
  const { textId } = await deleteBeforeEveComes(scene, 'COLUMN');
  const copy = (id: string) => create(id, boardId, 'CLONE', { linkTo: textId });
  const [evesId, bobsId] = [newId(), newId()];
  expect(await eve.send(copy(evesId))).toMatchObject({ status: 403 });

  const noteId = newId();
  await eve.send(create(noteId, boardId));
  const conversion = { type: 'ELEMENT_CONVERT_TO_CLONE', id: noteId, originalElementId: textId };
  expect(await eve.send(conversion)).toMatchObject({ status: 403 });

  await bob.send(copy(bobsId));
  expect(stored(bobsId)).toMatchObject({ elementType: 'CARD', content: { textContent: 'private' } });

  seed.grant(boardId, bob.userId, -1);
  const takenHome = create(newId(), bob.homeId, 'CLONE', { linkTo: textId });
  expect(await bob.send(takenHome)).toMatchObject({ status: 403 });
});

it('counts an editor who came by a link before the deletion, and nobody who comes by it later', async ({ scene }) => {
  const { ann, eve, boardId, newId, seed, stores, removeWhole } = scene;
  const tokens = [await stores.permissionTokens.issue(seed.publish(boardId, { value: 15 }))];
  const visit = { type: 'USER_NAVIGATE', newBoardId: boardId, persist: true, tokens };
  const answers = [];
  for (const isFirstVisitLate of [true, false]) {
    const noteId = seed.add('CARD', boardId);
    if (!isFirstVisitLate) await eve.send(visit);
    await ann.send(removeWhole(noteId));
    answers.push((await eve.send({ ...create(newId(), eve.homeId, 'CLONE', { linkTo: noteId }), tokens })).status);
  }
  expect(answers).toEqual([403, 200]);
});

it('leaves no former editor a copy that stays in step, though both it and its original were deleted', async ({
  scene,
}) => {
  const { ann, bob, boardId, noteId, newId, request, stored, removeWhole } = scene;
  const cloneId = newId();
  const copying = create(cloneId, bob.homeId, 'CLONE', { linkTo: noteId });
  await bob.send(copying);
  await bob.send(removeWhole(cloneId));
  await ann.send(removeWhole(noteId));
  await request(`elements/${boardId}/editors/${bob.userId}`, { token: ann.token, method: 'DELETE' });

  await ann.send({ ...create(noteId, boardId), isReturn: true });
  expect(await bob.send({ ...copying, isReturn: true })).toMatchObject({ status: 403 });
  expect(stored(cloneId)).toMatchObject({ elementType: 'CARD', location: { section: 'DELETED' } });
});

it('does not tell a stranger what has become of an element', async ({ scene }) => {
  const { ann, eve, boardId, newId, noteId, removeWhole, seed } = scene;
  const [deletedId, deletedBoardId, ownId] = [
    seed.add('CARD', boardId),
    seed.add('BOARD', boardId),
    seed.add('CARD', eve.homeId),
  ];
  await ann.send(removeWhole(deletedId));
  await ann.send(removeWhole(deletedBoardId));

  const elsewhere = onCanvas(eve.homeId, 7);
  const moveFrom = (id: string, fields: object) => ({
    type: 'ELEMENT_MOVE_MULTI',
    moves: [{ id, location: elsewhere, ...fields }],
  });
  const attempts = [
    ...[noteId, deletedId].flatMap((id) => [
      { ...create(id, eve.homeId), isReturn: true },
      moveFrom(id, { from: elsewhere, autoPush: true }),
    ]),
    ...[boardId, deletedBoardId].map((id) => move(ownId, onCanvas(id))),
  ];
  const answers = [];
  for (const attempt of attempts) answers.push((await eve.send(attempt)).status);
  expect(answers).toEqual(attempts.map(() => 403));

  for (const id of [noteId, deletedId]) {
    const undo = moveFrom(id, { expected: { location: elsewhere } });
    expect(await eve.send(undo)).toEqual({ status: 200, leftOutIds: [id] });
  }

  const writing = update(deletedId, { textContent: toText('a') });
  await eve.send({ type: 'ELEMENTS_DESELECT_ALL', emissionId: 'known' });
  expect(await eve.send({ ...writing, emissionId: 'known' })).toEqual({ status: 200 });
  const comment = { type: 'COMMENTS_UPDATE', _id: `cm_${newId()}`, threadId: deletedId, text: toText('a') };
  expect(await eve.send(comment)).toEqual({ status: 200 });
});

it('leaves a board at its owner’s home when somebody takes back a deletion that has spared it', async ({ scene }) => {
  const { ann, bob, boardId, homeId, seed, stored, removeWhole } = scene;
  const columnId = seed.add('COLUMN', boardId);
  const noteId = seed.add('CARD', columnId);
  const closedId = seed.add('BOARD', columnId, { acl: { [ann.userId]: 31, [bob.userId]: -(2 ** 31) } });

  expect(await bob.send(removeWhole(columnId))).toEqual({ status: 200 });
  expect([columnId, noteId].map((id) => stored(id)?.location?.section)).toEqual(['DELETED', 'DELETED']);
  const atHome = { parentId: homeId, section: 'INBOX' };
  expect(stored(closedId)?.location).toMatchObject(atHome);

  expect(await bob.send({ ...create(columnId, boardId, 'COLUMN'), isReturn: true })).toEqual({ status: 200 });
  expect([columnId, noteId].map((id) => stored(id)?.location?.section)).toEqual(['CANVAS', 'CANVAS']);
  expect(stored(closedId)?.location).toMatchObject(atHome);
});
