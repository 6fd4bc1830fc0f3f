import { expect } from 'vitest';
import { sortByScoreProperty } from '#common/elements/utils/elementSortUtils.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import { create, it, onCanvas, type Scene, update } from '#server/testing/sharedBoard.ts';
import { takeDueReminders } from '../notifications/reminders.ts';
import { MAX_COPIES } from './duplicateElements.ts';

const duplicate = ({ request }: Scene, { token }: { token: string }, from: string, to: string, parentId: string) =>
  request('elements/duplicate', {
    token,
    body: { elements: [{ originalElementId: from, newElementId: to, newElementLocation: onCanvas(parentId) }] },
  });

it('copies a board with its links turned inwards, and without what the asker may not have', async ({ scene }) => {
  const { ann, bob, boardId, noteId, secretId, seed, stores, newId } = scene;
  seed.add('LINE', boardId, { content: { start: { elementId: noteId } } });
  seed.add('CLONE', boardId, { content: { linkTo: noteId } });
  seed.add('CLONE', boardId, { content: { linkTo: secretId, width: 20 } });
  seed.add('BOARD', boardId, { acl: { [ann.userId]: 31, [bob.userId]: -1 } });
  seed.move(seed.add('IMAGE', boardId), `${boardId}-trash`, 'TRASH');
  const copyId = newId();

  expect((await duplicate(scene, bob, boardId, copyId, bob.homeId)).status).toBe(200);

  const copies = stores.elements.getChildren(copyId);
  const noteCopyId = copies.find(({ content }) => content?.textContent === 'shared')?._id;
  expect(new Set(copies.map(({ elementType, content }) => [elementType, content]))).toEqual(
    new Set([
      ['CARD', { textContent: 'shared', hasClones: true }],
      ['LINE', { start: { elementId: noteCopyId } }],
      ['CLONE', { linkTo: noteCopyId }],
      ['CARD', { textContent: 'secret', width: 20 }],
    ]),
  );
  expect(scene.stored(copyId)?.acl).toEqual({ [bob.userId]: 31 });
  expect(await bob.take()).toContainEqual({ type: 'ELEMENT_FORCE_LOAD', id: copyId, remote: true });
  expect(await bob.send(update(noteCopyId ?? '', { title: 'mine' }))).toEqual({ status: 200 });
});

it('leaves a reminder in the copy only while its time is still to come', async ({ scene }) => {
  const { ann, boardId, seed, stores, newId } = scene;
  const tomorrow = Date.now() + DAY;
  const due = { showDueDate: true, dueDate: '2020-01-02T00:00:00Z', assignments: [{ assigneeId: ann.userId }] };
  const listId = seed.add('TASK_LIST', boardId);
  for (const dueReminderTimestamp of [1000, tomorrow])
    seed.add('TASK', listId, { content: { ...due, dueReminderTimestamp } });
  expect(takeDueReminders(stores)).toHaveLength(1);
  const copyId = newId();

  await duplicate(scene, ann, listId, copyId, boardId);

  const copies = stores.elements.getChildren(copyId);
  expect(copies.map(({ content }) => content?.dueReminderTimestamp)).toEqual([null, tomorrow]);
  expect(takeDueReminders(stores)).toEqual([]);
});

it('fills an existing column and sends the contents to everybody on the board', async ({ scene }) => {
  const { ann, bob, boardId, noteId, seed, newId } = scene;
  const [columnId, copyId] = [seed.add('COLUMN', boardId), newId()];
  seed.move(noteId, columnId, 'INBOX');
  await ann.send(create(copyId, boardId, 'COLUMN'));

  await duplicate(scene, ann, columnId, copyId, boardId);

  const payload = [{ type: 'ELEMENT_CREATE', location: { parentId: copyId }, content: { textContent: 'shared' } }];
  for (const client of [ann, bob]) expect((await client.take()).at(-1)).toMatchObject({ payload });
});

it('leaves the order of what two people have added to a list at once', async ({ scene }) => {
  const { ann, boardId, noteId, secretId, seed, stores, newId } = scene;
  const [columnId, copyId] = [seed.add('COLUMN', boardId), newId()];
  for (const id of [secretId, noteId]) seed.move(id, columnId, 'INBOX');

  await duplicate(scene, ann, columnId, copyId, boardId);

  const getTexts = (id: string) =>
    stores.elements
      .getChildren(id)
      .sort(sortByScoreProperty)
      .map(({ content }) => content?.textContent);
  expect(getTexts(copyId)).toEqual(getTexts(columnId));
});

it('gives the copy of a card the id that was named for it, unless that is taken', async ({ scene }) => {
  const { ann, boardId, noteId, secretId, seed, newId, request } = scene;
  const columnId = seed.add('COLUMN', boardId);
  seed.move(noteId, columnId, 'INBOX');
  const copyAs = (cardId: string, newElementId = newId()) => {
    const descendants = [{ originalElementId: noteId, newElementId: cardId }];
    const elements = [
      { originalElementId: columnId, newElementId, newElementLocation: onCanvas(boardId), descendants },
    ];
    return request('elements/duplicate', { token: ann.token, body: { elements } });
  };
  const cardId = newId();

  expect((await copyAs(secretId)).status).toBe(403);
  expect((await copyAs(cardId, cardId)).status).toBe(400);
  await copyAs(cardId);
  expect(scene.stored(cardId)?.content).toEqual({ textContent: 'shared' });
});

it("copies neither from nor into a stranger's board, and still ends the loading state", async ({ scene }) => {
  const { ann, eve, boardId, newId } = scene;
  expect((await duplicate(scene, eve, boardId, newId(), eve.homeId)).status).toBe(403);
  expect((await duplicate(scene, eve, eve.homeId, newId(), boardId)).status).toBe(403);
  expect((await duplicate(scene, eve, eve.homeId, boardId, eve.homeId)).status).toBe(403);

  expect((await eve.take()).at(-1)).toMatchObject({ type: 'ELEMENT_DUPLICATION_COMPLETE', loading: false });
  expect(await ann.take()).toEqual([]);
});

it.for([
  ['too much', 100, ''],
  ['too long texts', 1, 'a'.repeat(3e6)],
] as const)('copies nothing when the originals together hold %s', async ([, cardCount, textContent], { scene }) => {
  const { ann, boardId, seed, newId, request, stored } = scene;
  const columnId = seed.add('COLUMN', boardId);
  for (let count = 0; count < cardCount; count++) seed.add('CARD', columnId, { content: { textContent } });
  const elements = Array.from({ length: MAX_COPIES / 100 }, () => ({
    originalElementId: columnId,
    newElementId: newId(),
    newElementLocation: onCanvas(boardId),
  }));

  expect((await request('elements/duplicate', { token: ann.token, body: { elements } })).status).toBe(413);
  expect(stored(elements[0].newElementId)).toBeUndefined();
});
