// Between a step and its undo, places can have gone elsewhere, and been closed to somebody or opened.
import { expect } from 'vitest';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import {
  create,
  inTrash,
  it,
  move,
  onCanvas,
  remove,
  type Scene,
  step,
  undo,
  update,
} from '#server/testing/sharedBoard.ts';

const words = { textContent: toText('Call Ben') };
const inList = (parentId: string) => ({ parentId, section: 'INBOX', position: { score: 1 } });

type Setting = {
  /** The place from which Ann moves the note to the shared board. */
  from: string;
  /** Before the undo. */
  change?: () => unknown;
};

it.for<[string, (scene: Scene) => Setting, 'stays' | 'goes']>([
  [
    'a board that was closed to its author meanwhile',
    ({ ann, bob, homeId, seed }) => {
      const from = seed.add('BOARD', homeId, { acl: { [ann.userId]: 31, [bob.userId]: 15 } });
      return { from, change: () => seed.grant(from, bob.userId, 0) };
    },
    'stays',
  ],
  [
    'a column that was taken home meanwhile',
    ({ ann, boardId, homeId, seed }) => {
      const from = seed.add('COLUMN', boardId);
      return { from, change: () => ann.send(move(from, onCanvas(homeId))) };
    },
    'stays',
  ],
  [
    'a column that lies elsewhere by now, where its author may go, too',
    ({ ann, boardId, seed }) => {
      const from = seed.add('COLUMN', boardId);
      return { from, change: () => ann.send(move(from, onCanvas(seed.add('BOARD', boardId)))) };
    },
    'goes',
  ],
  ['a home that its author has never seen', ({ homeId }) => ({ from: homeId }), 'goes'],
])('a note with old words in it, back to %s', async ([, prepare, fate], { scene }) => {
  const { ann, bob, boardId, noteId, seed, stored } = scene;
  await bob.send(update(noteId, words));
  const { from, change } = prepare(scene);
  const isInColumn = stored(from)?.elementType === 'COLUMN';
  const former = isInColumn ? inList(from) : onCanvas(from);
  const otherId = isInColumn ? seed.add('BOARD', boardId) : boardId;
  await ann.send(move(noteId, former));
  await ann.send({ ...move(noteId, onCanvas(otherId)), ...step });
  await change?.();

  const isKept = fate === 'stays';
  expect(await ann.send(undo(move(noteId, former)))).toEqual({ status: 200, ...(isKept && { leftOutIds: [noteId] }) });
  expect(stored(noteId)?.location?.parentId).toBe(isKept ? otherId : from);
});

it('shows nobody what was written where they could not read it, neither by name nor by a link', async ({ scene }) => {
  const { ann, bob, eve, boardId, homeId, seed, stored } = scene;
  const besidesId = seed.add('BOARD', homeId, { acl: { [ann.userId]: 31, [eve.userId]: 15 } });
  const openId = seed.add('BOARD', besidesId, { acl: { [ann.userId]: 31 } });
  seed.publish(openId, { value: 1 });
  for (const formerId of [boardId, openId]) {
    const id = seed.add('BOARD', formerId, { acl: { [ann.userId]: 31 } });
    const innerId = seed.add('CARD', id);
    await ann.send({ ...move(id, onCanvas(besidesId)), ...step });
    expect(await eve.send(update(innerId, words))).toEqual({ status: 200 });
    expect(await ann.send(undo(move(id, onCanvas(formerId))))).toEqual({ status: 200, leftOutIds: [id] });
    expect(stored(id)?.location?.parentId).toBe(besidesId);
  }
  expect(await bob.send(update(homeId, words))).toMatchObject({ status: 403 });
});

it.for([
  [
    'an undo',
    (id: string, location: object, boardId: string) =>
      undo({ type: 'ELEMENT_MOVE_MULTI', moves: [{ id, location, boardId }] }),
  ],
  [
    '"Restore"',
    (id: string, location: object, boardId: string) => ({
      type: 'ELEMENT_MOVE_MULTI',
      moves: [{ id, location, boardId }],
    }),
  ],
] as const)('%s brings back a note to the board on which it was thrown away', async ([, bringBack], { scene }) => {
  const { ann, boardId, homeId, seed, stored } = scene;
  const columnId = seed.add('COLUMN', boardId);
  const id = seed.add('CARD', columnId);
  await ann.send({ ...move(id, inTrash(boardId)), ...step });
  await ann.send(move(columnId, onCanvas(homeId)));
  expect(await ann.send(bringBack(id, inList(columnId), boardId))).toMatchObject({ status: 200 });
  expect(stored(id)?.location).toMatchObject({ parentId: boardId, section: 'INBOX' });
});

it('leaves a note where it is when the column that it is dragged to has just been taken home', async ({ scene }) => {
  const { ann, bob, boardId, homeId, noteId, seed, stored } = scene;
  const columnId = seed.add('COLUMN', boardId);
  seed.grant(homeId, bob.userId, 15);
  await ann.send(move(columnId, onCanvas(homeId)));
  const moves = [{ id: noteId, location: inList(columnId), boardId }];
  expect(await bob.send({ type: 'ELEMENT_MOVE_MULTI', moves })).toEqual({ status: 200, leftOutIds: [noteId] });
  expect(stored(noteId)?.location?.parentId).toBe(boardId);
});

it('keeps a new note of which somebody writes in a synced copy', async ({ scene }) => {
  const { ann, bob, boardId, newId, seed, stored } = scene;
  const id = newId();
  await ann.send({ ...create(id, boardId), ...step });
  const cloneId = seed.add('CLONE', boardId, { content: { linkTo: id }, meta: { creator: bob.userId } });
  await bob.send({ type: 'ELEMENTS_SELECTED', ids: [cloneId] });
  const unmake = undo({ ...remove(id), isUndoOrRedo: true });
  expect(await ann.send(unmake)).toEqual({ status: 200, leftOutIds: [id], inUseIds: [id] });
  expect(stored(id)?.location?.section).toBe('CANVAS');
});

it('leaves copies out of step when an undo puts the note elsewhere than where its step had taken it from', async ({
  scene,
}) => {
  const { ann, bob, homeId, noteId, seed, stored } = scene;
  const otherId = seed.add('BOARD', homeId, { acl: { [ann.userId]: 31, [bob.userId]: 15 } });
  const cloneId = seed.add('CLONE', bob.homeId, { content: { linkTo: noteId }, meta: { creator: bob.userId } });
  await ann.send({ ...move(noteId, onCanvas(homeId)), ...step });
  await ann.send(undo(move(noteId, onCanvas(otherId))));
  expect(stored(cloneId)?.elementType).toBe('CARD');
});

it.for([
  ['nobody', true],
  ['somebody', false],
] as const)('brings synced copies into step again in which %s has written', async ([who, isSynced], { scene }) => {
  const { ann, bob, boardId, homeId, noteId, seed, stored } = scene;
  const cloneId = seed.add('CLONE', bob.homeId, {
    content: { linkTo: noteId, width: 9 },
    meta: { creator: bob.userId },
  });
  await ann.send({ ...move(noteId, onCanvas(homeId)), ...step });
  expect(stored(cloneId)?.elementType).toBe('CARD');
  if (who === 'somebody') await bob.send(update(cloneId, words));
  await ann.send(undo(move(noteId, onCanvas(boardId))));
  expect(stored(noteId)?.location?.parentId).toBe(boardId);
  expect(stored(cloneId)).toMatchObject(
    isSynced ? { elementType: 'CLONE', content: { linkTo: noteId, width: 9 } } : { elementType: 'CARD' },
  );
});
