import { expect } from 'vitest';
import type { CommentsResponse, ThreadComments } from '#common/api/commentsApi.ts';
import { TRASH_ROUTE } from '#common/api/trashApi.ts';
import { create, inTrash, it, move, onCanvas, remove, type Scene, update } from '#server/testing/sharedBoard.ts';

const say = (text: string, marks: object[] = []) => ({
  type: 'doc',
  content: [{ type: 'paragraph', content: [{ type: 'text', text, marks }] }],
});

/** A thread on the shared board, with one comment by Ann. */
async function startThread({ ann, boardId, newId, clients, stores }: Scene, text: object = say('Oak?')) {
  const threadId = newId();
  const _id = `cm_${newId()}`;
  const add = { type: 'COMMENTS_ADD', _id, threadId, text, createdAt: 5 };
  await ann.send(create(threadId, boardId, 'COMMENT_THREAD'));
  await ann.send(add);
  await Promise.all(clients.map((client) => client.take()));
  return { threadId, _id, add, stored: () => stores.comments.get(_id) };
}

const react = (_id: string, updateType: string) => ({
  type: 'COMMENTS_UPDATE',
  _id,
  contentUpdate: { changes: { reactions: [] }, reactionLatest: { emojiCode: '2705' }, updateType },
});

it('takes the author from the connection, and tells only those who read the board', async ({ scene }) => {
  const { ann, bob, eve, newId } = scene;
  const { add } = await startThread(scene);
  const reply = { ...add, _id: `cm_${newId()}` };

  expect(await bob.send({ ...reply, userId: ann.userId, content: { reactions: [1] } })).toEqual({ status: 200 });

  const [heard] = await ann.take();
  expect(heard).toMatchObject({ ...reply, userId: bob.userId });
  expect(heard.content).toBeUndefined();
  expect(await eve.take()).toEqual([]);
});

it('refuses what is not the sender’s to say or to change', async ({ scene }) => {
  const { ann, bob, eve, newId, noteId, boardId, seed } = scene;
  const { _id, add, stored } = await startThread(scene);
  const before = stored();
  seed.grant(boardId, eve.userId, 1);

  const attempts = [
    [bob, { ...add, text: say('Mine now') }, 403],
    [bob, { type: 'COMMENTS_UPDATE', _id, text: say('Pine') }, 403],
    [bob, { type: 'COMMENTS_DELETE', _id }, 403],
    [eve, { ...add, _id: `cm_${newId()}` }, 403],
    [eve, react(_id, 'REACTION'), 403],
    [ann, { ...add, _id: `cm_${newId()}`, threadId: noteId }, 400],
    [ann, { ...add, _id: '__proto__' }, 400],
    [ann, { ...add, text: say('A repeat') }, 200],
  ] as const;
  for (const [sender, action, status] of attempts) expect(await sender.send(action)).toMatchObject({ status });

  expect(stored()).toEqual(before);
});

it('tells a window whose clock runs ahead when its comment was made', async ({ scene }) => {
  const { ann, newId } = scene;
  const { add } = await startThread(scene);
  const _id = `cm_${newId()}`;
  const createdAt = Date.now() + 60_000;
  await ann.send({ ...add, _id, createdAt });
  const [told] = await ann.take();
  expect(told).toMatchObject({ type: 'COMMENTS_UPDATE', _id });
  expect(told.createdAt).toBeLessThan(createdAt);
});

it('brings a deleted comment back with its time and its reactions', async ({ scene }) => {
  const { ann, bob } = scene;
  const { _id, add } = await startThread(scene);
  await bob.send(react(_id, 'REACTION'));
  await ann.send({ type: 'COMMENTS_DELETE', _id });
  await ann.send({ ...add, createdAt: 99 });

  expect((await bob.take()).at(-1)).toMatchObject({ createdAt: 5, content: { reactions: [{ userId: bob.userId }] } });
});

it.for([
  ['a deletion', { type: 'COMMENTS_DELETE' }],
  ['an earlier text', { type: 'COMMENTS_UPDATE', text: say('Ash?') }],
] as const)('leaves %s out of an undo that does not know what the comment says by now', async ([, undo], { scene }) => {
  const { ann, annElsewhere } = scene;
  const { _id, threadId, stored } = await startThread(scene);
  await annElsewhere.send({ type: 'COMMENTS_UPDATE', _id, text: say('Oak, and call Ben') });

  expect(await ann.send({ ...undo, _id, knownWork: ['Oak?'] })).toEqual({ status: 200, leftOutIds: [threadId] });
  expect(stored()).toMatchObject({ isDeleted: false, comment: { text: say('Oak, and call Ben') } });
  await ann.send({ ...undo, _id, knownWork: ['Oak, and call Ben'] });
  expect(stored()).not.toMatchObject({ isDeleted: false, comment: { text: say('Oak, and call Ben') } });
});

it('tells a board’s refresh of the comments that came and went', async ({ scene }) => {
  const { ann, bob, boardId, newId, stores } = scene;
  const { _id, add } = await startThread(scene);
  const replyId = `cm_${newId()}`;
  stores.db.run('UPDATE elements SET changed_at = 1');
  await ann.send({ ...add, _id: replyId });
  await ann.send({ type: 'COMMENTS_DELETE', _id });

  const { body } = await scene.request<ThreadComments>(`elements/boards?ids=${boardId}&afterTimestamp=2`, bob);

  expect(Object.keys(body.comments)).toEqual([replyId]);
  expect(body.removedCommentIds).toEqual([_id]);
});

it('answers comments by id to readers only, and to guests without the details of a mention', async ({ scene }) => {
  const { ann, bob, eve, boardId } = scene;
  const mention = { type: 'textMention', attrs: { userId: ann.userId, email: ann.email } };
  const { _id } = await startThread(scene, say('@Ann', [mention]));
  const read = async (token?: string, query = '') =>
    (await scene.request<CommentsResponse>(`comments?ids=${_id},cm_unknown${query}`, { token })).body.comments;
  const link = await scene.request<{ token: string }>(
    `permissions/token/${scene.seed.publish(boardId).id}?elementId=${boardId}`,
  );

  expect(await read(bob.token)).toMatchObject({ [_id]: { text: say('@Ann', [mention]) } });
  expect(await read(eve.token)).toEqual({});
  const forGuest = await read(undefined, `&tokens=${link.body.token}`);
  expect(Object.keys(forGuest)).toEqual([_id]);
  expect(JSON.stringify(forGuest)).not.toContain(ann.email);
});

it('copies the comments with a thread, but never into a talk that is going on', async ({ scene }) => {
  const { ann, bob, boardId, newId, stores } = scene;
  const { _id, threadId } = await startThread(scene);
  const copyId = newId();
  const elements = [{ originalElementId: threadId, newElementId: copyId, newElementLocation: onCanvas(boardId) }];

  await scene.request('elements/duplicate', { token: bob.token, body: { elements } });
  await scene.request('elements/duplicate', { token: bob.token, body: { elements } });

  const copies = stores.comments.getOfThread(copyId).map(({ comment }) => comment);
  expect(copies).toMatchObject([{ threadId: copyId, userId: ann.userId, text: say('Oak?') }]);
  expect(copies[0]._id).not.toBe(_id);
  expect(await ann.take()).toContainEqual(
    expect.objectContaining({ type: 'COMMENTS_LOAD', comments: { [copies[0]._id]: copies[0] } }),
  );
});

it('relays the typing of those who may comment, and ends it when their connection drops', async ({ scene }) => {
  const { ann, bob, eve } = scene;
  const { threadId } = await startThread(scene);
  const ping = { type: 'COMMENTS_TYPING_PING', threadId, timestamp: 7 };

  await eve.send(ping);
  await bob.send(ping);
  expect(await ann.take()).toMatchObject([{ ...ping, user: { _id: bob.userId } }]);
  expect(await eve.take()).toEqual([]);

  bob.socket.close();
  await expect.poll(ann.take).toMatchObject([{ type: 'COMMENTS_TYPING_STOP', threadId, user: { _id: bob.userId } }]);
});

it('lets who may only comment take off a board what nobody else has put anything into', async ({ scene }) => {
  const { ann, eve, boardId, newId, seed, stored, stores } = scene;
  seed.grant(boardId, eve.userId, 9);
  const stroke = (id: string) => ({ drawing: { paths: [{ id, points: [[0, 0]] }] } });
  const add = async (maker: typeof ann, elementType: string, location = onCanvas(boardId, 3)) => {
    const id = newId();
    await maker.send({ ...create(id, boardId, elementType, elementType === 'ANNOTATION' ? stroke(id) : {}), location });
    return id;
  };
  const answer = async (author: typeof ann, threadId: string) => {
    const _id = `cm_${newId()}`;
    await author.send({ type: 'COMMENTS_ADD', _id, threadId, text: say('Elm?') });
    return _id;
  };

  const own = [await add(eve, 'COMMENT_THREAD'), await add(eve, 'COMMENT_THREAD'), await add(eve, 'ANNOTATION')];
  await answer(eve, own[0]);
  await ann.send({ type: 'COMMENTS_DELETE', _id: await answer(ann, own[1]) });
  const [talkId, praisedId] = [await add(eve, 'COMMENT_THREAD'), await add(eve, 'COMMENT_THREAD')];
  await answer(ann, talkId);
  await ann.send(react(await answer(eve, praisedId), 'REACTION'));
  const [drawingId, hostId] = [await add(eve, 'ANNOTATION'), await add(eve, 'ANNOTATION')];
  await ann.send(update(drawingId, stroke('more')));
  await add(ann, 'COMMENT_THREAD', { ...onCanvas(hostId), section: 'ATTACHED' });
  const made = [await add(ann, 'COMMENT_THREAD'), await add(ann, 'ANNOTATION')];

  const ways = [(id: string) => move(id, onCanvas(eve.homeId)), (id: string) => move(id, inTrash(boardId)), remove];
  for (const id of [talkId, praisedId, drawingId, hostId, ...made]) {
    for (const take of ways) expect(await eve.send(take(id)), id).toEqual({ status: 200, leftOutIds: [id] });
    expect(stored(id)?.location).toEqual(onCanvas(boardId, 3));
    expect(await eve.send(move(id, onCanvas(boardId, 4)))).toEqual({ status: 200 });
  }
  expect((await eve.send({ type: 'ELEMENT_SET_TYPE', id: made[1], elementType: 'COMMENT_THREAD' })).status).toBe(403);
  const copyId = newId();
  const elements = [{ originalElementId: talkId, newElementId: copyId, newElementLocation: onCanvas(boardId) }];
  await scene.request('elements/duplicate', { token: eve.token, body: { elements } });
  expect(await eve.send(move(copyId, inTrash(boardId)))).toEqual({ status: 200 });
  for (const [index, take] of ways.entries()) expect(await eve.send(take(own[index]))).toEqual({ status: 200 });
  expect(own.map((id) => stores.elements.getRow(id))).toMatchObject([
    { boardId: eve.homeId },
    { state: 'TRASHED' },
    { state: 'DELETED' },
  ]);

  // Eve threw it away while she could still edit the board.
  const position = { addedDate: 1, addedBy: eve.userId };
  seed.change(talkId, { location: { ...inTrash(boardId), position } });
  await scene.request(TRASH_ROUTE, { token: eve.token, method: 'DELETE' });
  expect([own[1], talkId].map((id) => stored(id)?.location?.section)).toEqual(['DELETED', 'TRASH']);
});

it('lets who may only comment move what others have said only to where its board shows it', async ({ scene }) => {
  const { ann, eve, boardId, noteId, seed, stored } = scene;
  seed.grant(boardId, eve.userId, 9);
  const [columnId, listId, drawingId] = (['COLUMN', 'TASK_LIST', 'ANNOTATION'] as const).map((type) =>
    seed.add(type, boardId),
  );
  const meta = { creator: ann.userId };
  const [threadId, strokeId] = (['COMMENT_THREAD', 'ANNOTATION'] as const).map((type) =>
    seed.add(type, boardId, { meta }),
  );
  const at = (parentId: string, section: string) => ({ parentId, section, position: { score: 1 } });

  for (const [id, place] of [
    [threadId, at(boardId, 'QUICK_NOTES')],
    [threadId, at(boardId, 'ATTACHED')],
    [threadId, at(listId, 'INBOX')],
    [threadId, at(drawingId, 'ATTACHED')],
    [strokeId, at(columnId, 'INBOX')],
    [strokeId, at(noteId, 'ATTACHED')],
  ] as const) {
    expect(await eve.send(move(id, place)), place.section).toEqual({ status: 200, leftOutIds: [id] });
    expect(stored(id)?.location?.section).toBe('CANVAS');
  }
  for (const place of [at(columnId, 'INBOX'), at(boardId, 'INBOX'), at(noteId, 'ATTACHED'), onCanvas(boardId, 9)]) {
    expect(await eve.send(move(threadId, place))).toEqual({ status: 200 });
    expect(stored(threadId)?.location).toEqual(place);
  }
});
