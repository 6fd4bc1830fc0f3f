import { describe, expect } from 'vitest';
import { TRASH_ROUTE } from '#common/api/trashApi.ts';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import { getContentDiff } from '#common/utils/editor/contentDiff/jsonDiffUtil.ts';
import { batch, create, inTrash, it, move, onCanvas, remove, update } from '#server/testing/sharedBoard.ts';

const loadsAnew = (id: string) => expect.objectContaining({ type: 'ELEMENT_FORCE_LOAD', id });

const write = (text: string) => ({ textContent: toText(text) });

it.for([
  ['an undone creation', { isUndoOrRedo: true, knownWork: [] }, 'CANVAS'],
  ['a deletion', { knownWork: [] }, 'TRASH'],
  ['a deletion by a client that does not say what it knows', {}, 'TRASH'],
  ['a deletion that knows of the words', { knownWork: ['Call Ben'] }, 'DELETED'],
] as const)('destroys no words that the sender does not know of: %s', async ([_name, fields, section], { scene }) => {
  const { ann, bob, boardId, newId, stored } = scene;
  const id = newId();
  await ann.send(create(id, boardId));
  await bob.send(update(id, write('Call Ben')));
  await Promise.all([ann.take(), bob.take()]);

  const leftOutIds = section === 'CANVAS' ? [id] : undefined;
  expect(await ann.send({ ...remove(id), ...fields })).toEqual({ status: 200, leftOutIds });
  expect(stored(id)).toMatchObject({ location: { section }, content: write('Call Ben') });
  if (section === 'CANVAS') expect(await ann.take()).toContainEqual(loadsAnew(boardId));
  if (section === 'TRASH') expect(await bob.take()).toMatchObject([{ moves: [{ id, location: { section } }] }]);

  // The undo of a deletion knows only what was there before it.
  await ann.send({ ...create(id, boardId), isReturn: true });
  const isDeleted = section === 'DELETED';
  expect(stored(id)).toMatchObject({ location: { section: 'CANVAS' }, content: isDeleted ? {} : write('Call Ben') });
  if (!isDeleted) expect(await ann.take()).toContainEqual(loadsAnew(boardId));
});

it('deletes a note with the reaction of its sender, though the service has set the time of that', async ({ scene }) => {
  const { ann, boardId, newId, stored } = scene;
  const id = newId();
  const content = { reactions: [{ userId: ann.userId, emojiCode: 'heart', timestamp: 1 }] };
  await ann.send(create(id, boardId));
  await ann.send(update(id, content, { updateType: 'REACTION', reactionLatest: { emojiCode: 'heart' } }));
  await ann.send({ ...remove(id), knownWork: getWork({ _id: id, elementType: 'CARD', content }) });
  expect(stored(id)?.location?.section).toBe('DELETED');
});

it.for([
  ['a cell', 'TABLE', { tableContent: { data: [[{ value: 'Apples' }]] } }, 'CANVAS'],
  ['the upload for which it was made', 'IMAGE', { uploadId: 'a', image: { original: 'oak.png' } }, 'DELETED'],
  ['the picture that somebody has put there', 'IMAGE', { image: { original: 'elm.png' } }, 'CANVAS'],
  ['the preview of its address', 'LINK', { link: { title: 'Oaks' } }, 'DELETED'],
] as const)('tells work from what comes by itself, when an undone creation holds %s', async (row, { scene }) => {
  const [, elementType, content, section] = row;
  const { ann, annElsewhere, boardId, newId, stored } = scene;
  const id = newId();
  await ann.send(create(id, boardId, elementType));
  await annElsewhere.send(update(id, content));
  await ann.send({ ...remove(id), isUndoOrRedo: true, knownWork: [] });
  expect(stored(id)?.location?.section).toBe(section);
});

it('undoes the creation of a note with a paragraph of any length', async ({ scene }) => {
  const { ann, boardId, newId, stored } = scene;
  const [id, text] = [newId(), 'Oak and elm. '.repeat(1000)];
  await ann.send(create(id, boardId, 'CARD', write(text)));
  expect(await ann.send({ ...remove(id), isUndoOrRedo: true, knownWork: [text] })).toEqual({ status: 200 });
  expect(stored(id)?.location?.section).toBe('DELETED');
});

type Ids = { copyId: string; linkId: string; newId: string };

it.for<[string, 'before' | 'after', (ids: Ids) => object, string]>([
  ['the preview of a link', 'after', ({ linkId }) => update(linkId, { link: { title: 'Oaks' } }), 'DELETED'],
  ['a changed address', 'after', ({ linkId }) => update(linkId, { url: 'https://elm.example' }), 'CANVAS'],
  ['a new note', 'after', ({ copyId, newId }) => create(newId, copyId, 'CARD', write('Elm')), 'CANVAS'],
  ['a new note', 'before', ({ copyId, newId }) => create(newId, copyId, 'CARD', write('Elm')), 'CANVAS'],
])('undoes a copy with what the service has put into it: %s that came %s that', async (row, { scene }) => {
  const [, order, add, section] = row;
  const { ann, bob, boardId, newId, seed, stored } = scene;
  const originalId = seed.add('BOARD', boardId);
  const originalLinkId = seed.add('LINK', originalId, { content: { url: 'https://oak.example' } });
  const [id, linkId] = [newId(), newId()];
  const descendants = [{ originalElementId: originalLinkId, newElementId: linkId }];
  const copy = { originalElementId: originalId, newElementId: id, newElementLocation: onCanvas(boardId), descendants };

  await ann.send(create(id, boardId, 'BOARD'));
  const steps = [() => ann.send({ type: 'ELEMENT_DUPLICATE_CONTENTS', elements: [copy] })];
  const addition = () => bob.send(add({ copyId: id, linkId, newId: newId() }));
  if (order === 'before') steps.unshift(addition);
  else steps.push(addition);
  for (const step of steps) await step();
  await ann.send({ ...remove(id), isUndoOrRedo: true });
  expect(stored(id)?.location?.section).toBe(section);
});

describe('what comes too late for a deleted element', () => {
  const comment = { text: toText('Elm'), createdAt: 1 };

  it.for<[string, string, (id: string, newId: string) => object]>([
    ['an address', 'LINK', (id) => update(id, { url: 'https://elm.example' })],
    ['a text', 'CARD', (id) => update(id, write('Elm'))],
    ['a new note', 'COLUMN', (id, newId) => create(newId, id)],
    [
      'a comment',
      'COMMENT_THREAD',
      (id, newId) => ({ type: 'COMMENTS_ADD', _id: `cm_${newId}`, threadId: id, ...comment }),
    ],
  ])('brings it back to its place: %s', async ([_name, elementType, add], { scene }) => {
    const { ann, bob, boardId, newId, stored } = scene;
    const [columnId, id] = [newId(), newId()];
    await ann.send(batch(create(columnId, boardId, 'COLUMN'), create(id, columnId, elementType)));
    const place = stored(id)?.location;
    await ann.send(batch(remove(id), remove(columnId)));
    await ann.take();

    await bob.send(update(id, { color: 'red' }));
    expect(stored(id)?.location?.section).toBe('DELETED');
    await bob.send(add(id, newId()));
    expect([stored(columnId)?.location, stored(id)?.location]).toEqual([onCanvas(boardId), place]);
    expect(await ann.take()).toContainEqual(loadsAnew(boardId));
  });

  it('brings it back for a part of its text', async ({ scene }) => {
    const { ann, bob, boardId, newId, stored } = scene;
    const [id, before, after] = [newId(), toText('Oak'), toText('Oak and elm')];
    await ann.send(create(id, boardId, 'DOCUMENT', { textContent: before }));
    await ann.send({ ...remove(id), knownWork: ['Oak'] });
    expect(stored(id)?.location?.section).toBe('DELETED');

    const changes = { textContent: getContentDiff(before, after) };
    await bob.send({ type: 'ELEMENT_DIFF_UPDATE', id, changes, wholeText: after });
    expect(stored(id)).toMatchObject({ location: onCanvas(boardId), content: { textContent: after } });
  });

  it('brings nothing back that staff have removed', async ({ scene }) => {
    const { ann, eve, boardId, newId, stored, stores, request } = scene;
    const id = newId();
    await ann.send(create(id, boardId, 'CARD', write('Oak')));
    stores.users.update(eve.userId, { role: 'STAFF' });
    const removal = { token: eve.token, method: 'DELETE', body: { elementIds: [id] } };
    await request(`admin/users/${ann.userId}/elements`, removal);
    expect(await ann.send(update(id, write('Elm')))).toEqual({ status: 200, buriedIds: [id] });
    expect(stored(id)?.location?.section).toBe('DELETED');
  });

  it('brings nothing back that lay in the trash, or for somebody who has come since', async ({ scene }) => {
    const { ann, bob, eve, boardId, noteId, newId, seed, stored, request } = scene;
    const id = newId();
    await ann.send(batch(create(id, boardId), remove(id), move(noteId, inTrash(boardId))));
    await request(TRASH_ROUTE, { token: ann.token, method: 'DELETE' });
    seed.grant(boardId, eve.userId, 15);
    await eve.send(update(id, write('Elm')));
    await bob.send(update(noteId, write('Elm')));
    expect([id, noteId].map((each) => stored(each)?.location?.section)).toEqual(['DELETED', 'DELETED']);
  });
});

it.for(['trashed', 'deleted'])(
  'leaves an element where it is when the board that it is moved to is %s',
  async (fate, { scene }) => {
    const { ann, bob, boardId, noteId, seed, stored } = scene;
    const draftsId = seed.add('BOARD', boardId);
    await bob.send(fate === 'trashed' ? move(draftsId, inTrash(boardId)) : remove(draftsId));
    const answer = await ann.send(batch(move(noteId, onCanvas(draftsId)), update(noteId, { color: 'red' })));
    expect(answer).toEqual({ status: 200, leftOutIds: [noteId] });
    expect(stored(noteId)).toMatchObject({ location: { parentId: boardId }, content: { color: 'red' } });
    expect(await ann.take()).toContainEqual(loadsAnew(boardId));
  },
);

it('leaves a board where it is when the place that it is moved to has come to lie in it', async ({ scene }) => {
  const { ann, bob, boardId, seed, stored } = scene;
  const [pondId, islandId] = [seed.add('BOARD', boardId), seed.add('BOARD', boardId)];
  await bob.send(move(islandId, onCanvas(pondId)));
  const moves = [{ id: pondId, location: onCanvas(islandId), from: onCanvas(boardId) }];
  expect(await ann.send({ type: 'ELEMENT_MOVE_MULTI', moves })).toEqual({ status: 200, leftOutIds: [pondId] });
  expect(stored(pondId)?.location?.parentId).toBe(boardId);
});

it('leaves out of an undo what others have overtaken, and merges the texts', async ({ scene }) => {
  const { ann, bob, boardId, noteId, stored } = scene;
  await ann.send(update(noteId, { title: 'Plan', color: 'red', ...write('Oak') }));
  await bob.send(update(noteId, { title: 'Party', ...write('Oak and elm') }));
  const undo = (changes: object, expected: object, fields = {}) =>
    ann.send({ ...update(noteId, changes, { expected: { changes: expected }, ...fields }), isReplay: true });

  expect(await undo({ title: null, color: null }, { title: 'Plan', color: 'red' })).toEqual({ status: 200 });
  await undo({ textContent: null }, write('Oak'));
  expect(stored(noteId)?.content).toMatchObject({ title: 'Party', color: null });
  expect(getEditorJsonText(stored(noteId)?.content?.textContent)).toBe('and elm');
  expect(await undo({ title: null }, { title: 'Plan' })).toEqual({ status: 200, leftOutIds: [noteId] });
  await bob.send(update(noteId, { caption: 'Mine', showCaption: true }));
  const leftOut = await undo({ showCaption: false }, { showCaption: true, caption: null });
  expect(leftOut, 'a caption that others have written stays in view').toEqual({ status: 200, leftOutIds: [noteId] });

  await bob.send(move(noteId, onCanvas(boardId, 9)));
  const moveBack = { id: noteId, location: onCanvas(boardId, 1), expected: { location: onCanvas(boardId, 2) } };
  await ann.send({ type: 'ELEMENT_MOVE_MULTI', moves: [moveBack] });
  expect(stored(noteId)?.location?.position?.x).toBe(9);
});

it('adds a palette to the picture for which it was made, and to no other', async ({ scene }) => {
  const { ann, bob, noteId, stored } = scene;
  const [oak, elm] = ['oak.png', 'elm.png'].map((original) => ({ image: { original } }));
  const painted = { image: { ...oak.image, colors: ['#0a5c36'] } };
  const addPalette = () => ann.send({ ...update(noteId, painted, { expected: { changes: oak } }), silent: true });
  for (const [picture, result] of [
    [oak, painted],
    [elm, elm],
  ]) {
    await bob.send(update(noteId, picture));
    expect(await addPalette()).toEqual({ status: 200 });
    expect(stored(noteId)?.content).toMatchObject(result);
  }
});

it('undoes what is left of a step when somebody has taken a part of it to a board of their own', async ({ scene }) => {
  const { ann, bob, boardId, newId, stored } = scene;
  const ids = [newId(), newId()];
  const [takenId, leftId] = ids;
  await ann.send(batch(...ids.map((id) => create(id, boardId, 'CARD', { color: 'red', ...write('Oak') }))));
  await bob.send(move(takenId, onCanvas(bob.homeId)));

  const expected = { changes: { color: 'red' }, location: stored(leftId)?.location };
  const moves = ids.map((id) => ({ id, location: onCanvas(boardId, 7), expected }));
  const updates = ids.map((id) => ({ id, changes: { color: null }, expected }));
  for (const undo of [
    { type: 'ELEMENT_MOVE_MULTI', moves },
    { type: 'ELEMENT_UPDATE', updates },
    batch(...ids.map((id) => ({ ...remove(id), isUndoOrRedo: true, knownWork: ['Oak'] }))),
  ])
    expect(await ann.send(undo)).toEqual({ status: 200, leftOutIds: [takenId] });
  expect(stored(takenId)).toMatchObject({ location: { parentId: bob.homeId }, content: { color: 'red' } });
  expect(stored(leftId)).toMatchObject({ location: { section: 'DELETED' }, content: { color: null } });

  // A text is refused, so that its author is offered it for a new note.
  expect(await ann.send(update(takenId, write('Elm'), { expected: { changes: {} } }))).toMatchObject({ status: 403 });
});

it('shows what others have put into an element whose type changes, or else keeps the type', async ({ scene }) => {
  const { ann, bob, boardId, newId, seed, stored } = scene;
  const retype = (id: string, elementType: string, fields = {}) =>
    ann.send({ type: 'ELEMENT_SET_TYPE', id, elementType, ...fields });
  const [planId, noteId, lineId] = [seed.add('BOARD', boardId), newId(), newId()];
  await bob.send(create(noteId, planId));
  await retype(planId, 'COLUMN');
  expect(stored(noteId)?.location).toMatchObject({ parentId: planId, section: 'INBOX' });

  await ann.take();
  await retype(planId, 'BOARD');
  expect(stored(noteId)?.location).toEqual(onCanvas(planId));
  expect(await bob.take()).toContainEqual(loadsAnew(planId));
  await bob.send(create(lineId, planId, 'LINE'));
  expect(await retype(planId, 'COLUMN')).toMatchObject({ leftOutIds: [planId] });
  expect(stored(planId)?.elementType).toBe('BOARD');

  await bob.send(update(noteId, write('Elm')));
  expect(await retype(noteId, 'LINK', { changes: { textContent: null }, knownWork: [] })).toMatchObject({
    leftOutIds: [noteId],
  });
  const documentId = seed.add('DOCUMENT', boardId, { content: { title: 'Party' } });
  expect(await retype(documentId, 'CARD', { changes: { title: null }, knownWork: ['Plan'] })).toMatchObject({
    leftOutIds: [documentId],
  });
  const original = seed.add('CARD', boardId, { content: write('Oak') });
  expect(
    await ann.send({ type: 'ELEMENT_CONVERT_TO_CLONE', id: noteId, originalElementId: original, knownWork: ['Oak'] }),
  ).toMatchObject({ leftOutIds: [noteId] });
  expect(stored(noteId)).toMatchObject({ elementType: 'CARD', content: write('Elm') });

  const columnId = seed.add('COLUMN', boardId);
  seed.add('BOARD', columnId);
  const conversion = { type: 'ELEMENT_CONVERT_TO_CLONE', id: columnId, originalElementId: original };
  expect(await ann.send(conversion)).toMatchObject({ leftOutIds: [columnId] });
  expect(await retype(columnId, 'TASK_LIST')).toMatchObject({ leftOutIds: [columnId] });
});
