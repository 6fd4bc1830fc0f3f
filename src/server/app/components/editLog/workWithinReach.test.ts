import { expect, vi } from 'vitest';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import {
  batch,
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

const comment = (id: string, threadId: string) => ({
  type: 'COMMENTS_ADD',
  _id: `cm_${id}`,
  threadId,
  text: toText('Call Ben'),
});

type Deed = (scene: Scene, id: string) => Promise<unknown>;

const writeByLink: Deed = async ({ eve, stores, seed, boardId }, id) => {
  const link = seed.publish(boardId, { value: 15 });
  stores.history.recordView(eve.userId, boardId, 1, link.id);
  const tokens = [await stores.permissionTokens.issue(link)];
  expect(await eve.send({ ...update(id, words), tokens })).toEqual({ status: 200 });
};

it.for<[string, Deed, (scene: Scene) => string, 'stays' | 'goes']>([
  ['words', ({ bob }, id) => bob.send(update(id, words)), ({ homeId }) => homeId, 'stays'],
  ['words by a link', writeByLink, ({ homeId }) => homeId, 'stays'],
  [
    'words, and then a later part of the same step',
    async ({ ann, bob }, id) => {
      await bob.send(update(id, words));
      await ann.send({ ...update(id, { icon: 'oak' }), ...step });
    },
    ({ homeId }) => homeId,
    'stays',
  ],
  [
    'words, and a redo that finds the note where it is',
    async ({ ann, bob, boardId }, id) => {
      await bob.send(update(id, words));
      await ann.send(undo(move(id, onCanvas(boardId))));
    },
    ({ homeId }) => homeId,
    'stays',
  ],
  [
    'words, when the step is repeated and taken back once more by a window that has not heard of them',
    async ({ ann, bob, boardId, homeId }, id) => {
      await bob.send(update(id, words));
      await ann.send(undo(move(id, onCanvas(homeId))));
      await ann.send(undo(move(id, onCanvas(boardId))));
    },
    ({ homeId }) => homeId,
    'stays',
  ],
  [
    'a selection of several, as nobody has who writes',
    ({ bob, noteId }, id) => bob.send({ type: 'ELEMENTS_SELECTED', ids: [id, noteId] }),
    ({ homeId }) => homeId,
    'goes',
  ],
  [
    'a reaction',
    ({ bob }, id) => {
      const reaction = { updateType: 'REACTION', reactionLatest: { emojiCode: '1F44D' } };
      return bob.send({ ...update(id, { reactions: [] }, reaction), silent: true });
    },
    ({ homeId }) => homeId,
    'stays',
  ],
  [
    'a palette, which a window that shows the picture adds by itself',
    ({ bob }, id) => {
      const image = { original: 'oak.png', colors: ['#0a5c36'] };
      return bob.send({ ...update(id, { image }), silent: true });
    },
    ({ homeId }) => homeId,
    'goes',
  ],
  ['a new size', ({ bob }, id) => bob.send(update(id, { width: 40 })), ({ homeId }) => homeId, 'goes'],
  ['own words', ({ annElsewhere }, id) => annElsewhere.send(update(id, words)), ({ homeId }) => homeId, 'goes'],
  [
    'words',
    ({ bob }, id) => bob.send(update(id, words)),
    ({ ann, bob, homeId, seed }) => seed.add('BOARD', homeId, { acl: { [ann.userId]: 31, [bob.userId]: 1 } }),
    'goes',
  ],
])('takes no work out of sight when a note goes back: after %s', async ([, work, getOrigin, fate], { scene }) => {
  const { ann, boardId, seed, stored } = scene;
  const originId = getOrigin(scene);
  const id = seed.add('CARD', originId);
  await ann.send({ ...move(id, onCanvas(boardId)), ...step });
  await work(scene, id);

  const isKept = fate === 'stays';
  expect(await ann.send(undo(move(id, onCanvas(originId))))).toEqual({
    status: 200,
    ...(isKept && { leftOutIds: [id] }),
  });
  expect(stored(id)?.location?.parentId).toBe(isKept ? boardId : originId);
});

it.for<[string, Deed, 'PRESENT' | 'TRASHED']>([
  ['an editor by name, who finds them there', ({ bob }, id) => bob.send(update(id, words)), 'TRASHED'],
  ['somebody with the link, to whom it is closed', writeByLink, 'PRESENT'],
])(
  'lets a note go back into the trash only with words that stay in reach: those of %s',
  async ([, work, state], { scene }) => {
    const { ann, boardId, seed, stores } = scene;
    const id = seed.add('CARD', boardId, { location: inTrash(boardId), content: { textContent: toText('Oak') } });
    await ann.send({ ...move(id, onCanvas(boardId)), ...step });
    await work(scene, id);
    await ann.send(undo(move(id, inTrash(boardId))));
    expect(stores.elements.getRow(id)?.state).toBe(state);
  },
);

it.for<[string, Deed]>([
  ['written shortly before', ({ bob }, id) => bob.send(update(id, words))],
  ['older than the log', async ({ bob, seed }, id) => seed.change(id, { meta: { creator: bob.userId } })],
])('takes no earlier work along that has come into a board since its step: %s', async ([, work], { scene }) => {
  const { ann, boardId, homeId, noteId, seed, stored } = scene;
  const id = seed.add('BOARD', homeId);
  await work(scene, noteId);
  await ann.send({ ...move(id, onCanvas(boardId)), ...step });
  await ann.send({ ...move(noteId, onCanvas(id)), ...step, step: 8 });
  expect(await ann.send(undo(move(id, onCanvas(homeId))))).toEqual({ status: 200, leftOutIds: [id] });
  expect(stored(id)?.location?.parentId).toBe(boardId);
});

it('leaves a board in which somebody may be writing the first words', async ({ scene }) => {
  const { ann, bob, boardId, homeId, seed, stored } = scene;
  const id = seed.add('BOARD', homeId);
  const noteId = seed.add('CARD', id);
  await ann.send({ ...move(id, onCanvas(boardId)), ...step });
  await bob.send({ type: 'ELEMENTS_SELECTED', ids: [noteId] });
  const goBack = undo(move(id, onCanvas(homeId)));
  expect(await ann.send(goBack)).toEqual({ status: 200, leftOutIds: [id], inUseIds: [id] });
  await bob.send({ type: 'ELEMENTS_DESELECTED', ids: [noteId] });
  await ann.send(goBack);
  expect(stored(id)?.location?.parentId).toBe(homeId);
});

const retype = (id: string, elementType: string, former: string) => ({
  type: 'ELEMENT_SET_TYPE',
  id,
  elementType,
  expected: { elementType: former },
});

it.for<[string, (scene: Scene, columnId: string, cardId: string) => object]>([
  ['a column becomes a board', (_scene, columnId) => retype(columnId, 'BOARD', 'COLUMN')],
  ['a column goes to another board', ({ seed, boardId }, id) => move(id, onCanvas(seed.add('BOARD', boardId)))],
  ['a card becomes a document', (_scene, _columnId, cardId) => retype(cardId, 'DOCUMENT', 'CARD')],
])('cuts off nobody who may be writing in a card: when %s', async ([, redo], { scene }) => {
  const { ann, bob, boardId, seed, stored } = scene;
  const columnId = seed.add('COLUMN', boardId);
  const cardId = seed.add('CARD', columnId);
  await bob.send({ type: 'ELEMENTS_SELECTED', ids: [cardId] });
  const read = () => [columnId, cardId].map(stored);
  const before = read();
  expect(await ann.send(undo(redo(scene, columnId, cardId)))).toMatchObject({ inUseIds: [expect.any(String)] });
  expect(read()).toEqual(before);
});

it('leaves the last synced copy that somebody has of what they have written through another', async ({ scene }) => {
  const { ann, bob, boardId, homeId, secretId, seed, stored } = scene;
  const copy = { content: { linkTo: secretId }, meta: { creator: ann.userId } };
  const [movedId, otherId] = [seed.add('CLONE', homeId, copy), seed.add('CLONE', boardId, copy)];
  await ann.send({ ...move(movedId, onCanvas(boardId)), ...step });
  await bob.send(update(secretId, words, { isCloneUpdate: true, cloneId: otherId }));
  const goBack = undo(move(movedId, onCanvas(homeId)));
  await ann.send(move(otherId, onCanvas(homeId)));
  expect(await ann.send(goBack)).toEqual({ status: 200, leftOutIds: [movedId] });
  expect(stored(movedId)?.location?.parentId).toBe(boardId);
});

it('takes back a synced copy that shows what nobody else could see before', async ({ scene }) => {
  const { ann, bob, boardId, homeId, newId, noteId, stores } = scene;
  await bob.send(update(noteId, words));
  await ann.send(move(noteId, onCanvas(homeId)));
  const id = newId();
  const [put, takeBack] = [create(id, boardId, 'CLONE', { linkTo: noteId }), undo(remove(id))];
  for (const action of [{ ...put, ...step }, takeBack, undo(put), takeBack])
    expect(await ann.send(action)).toEqual({ status: 200 });
  expect(stores.elements.getRow(id)?.state).toBe('DELETED');
});

it.for<[string, (scene: Scene, id: string) => object, 'TRASH' | 'CANVAS']>([
  ['TASK_LIST', ({ newId }, id) => create(newId(), id, 'TASK', words), 'TRASH'],
  ['COMMENT_THREAD', ({ newId }, id) => comment(newId(), id), 'TRASH'],
  ['LINE', (_scene, id) => update(id, { lineLabel: 'Ben' }), 'CANVAS'],
])('repeats a move of a %s into the trash where others find it there', async ([type, work, section], { scene }) => {
  const { ann, bob, boardId, seed, stored } = scene;
  const id = seed.add(type as 'LINE', boardId);
  await ann.send({ ...move(id, inTrash(boardId)), ...step });
  await ann.send(undo(move(id, onCanvas(boardId))));
  expect(await bob.send(work(scene, id))).toEqual({ status: 200 });
  await ann.send(undo(move(id, inTrash(boardId))));
  expect(stored(id)?.location?.section).toBe(section);
});

it('takes no work into a trash that its author cannot open', async ({ scene }) => {
  const { ann, bob, homeId, newId, seed, stored } = scene;
  const id = seed.add('BOARD', homeId, { acl: { [ann.userId]: 31, [bob.userId]: 15 } });
  await ann.send({ ...move(id, inTrash(homeId)), ...step });
  await ann.send(undo(move(id, onCanvas(homeId))));
  await bob.send(create(newId(), id, 'CARD', words));
  await ann.send(undo(move(id, inTrash(homeId))));
  expect(stored(id)?.location?.section).toBe('CANVAS');
});

it('lets a step go back whose element nobody has gone on with, beside one that stays', async ({ scene }) => {
  const { ann, bob, boardId, homeId, seed, stored } = scene;
  const ids = [seed.add('CARD', homeId), seed.add('CARD', homeId)];
  const moveAll = (parentId: string) => ids.map((id) => move(id, onCanvas(parentId)));
  await ann.send(batch(...moveAll(boardId).map((each) => ({ ...each, ...step }))));
  await bob.send(update(ids[0], words));
  await ann.send(undo(...moveAll(homeId), update(ids[0], { color: 'red' })));
  expect(ids.map((id) => stored(id)?.location?.parentId)).toEqual([boardId, homeId]);
  expect(stored(ids[0])?.content?.color).toBeUndefined();
});

it('says again what has stayed when an undo comes a second time, since its answer was lost', async ({ scene }) => {
  const { ann, bob, boardId, homeId, seed } = scene;
  const id = seed.add('CARD', homeId);
  await ann.send({ ...move(id, onCanvas(boardId)), ...step });
  await bob.send(update(id, words));
  const emission = { ...undo(move(id, onCanvas(homeId))), emissionId: 'undo' };
  for (const _time of ['first', 'second']) expect(await ann.send(emission)).toEqual({ status: 200, leftOutIds: [id] });
});

const table = (value: string) => ({
  lineIds: { row: ['r'], col: ['c'] },
  colWidthsGU: [10],
  cells: [{ row: 0, col: 0, cell: { value } }],
});

it.for<[string, string, object, (from: string, to: string) => object]>([
  [
    'a title',
    'BOARD',
    { title: 'Oak' },
    (from, to) => ({ changes: { title: to }, expected: { changes: { title: from } } }),
  ],
  [
    'a cell',
    'TABLE',
    { tableContent: { data: [[{ value: 'Oak' }]], colWidthsGU: [10], lineIds: { row: ['r'], col: ['c'] } } },
    (from, to) => ({ changes: {}, tableBase: table(from), tableEdit: table(to), expected: {} }),
  ],
  [
    'a cell with a long text',
    'TABLE',
    { tableContent: { data: [[{ value: '' }]], colWidthsGU: [10], lineIds: { row: ['r'], col: ['c'] } } },
    (from, to) => ({
      changes: {},
      tableBase: table(from.repeat(5000)),
      tableEdit: table(to.repeat(5000)),
      expected: {},
    }),
  ],
])('gives %s back as the step had found it, though its window had not heard of that', async (row, { scene }) => {
  const [, elementType, content, edit] = row;
  const { ann, bob, boardId, seed, stored } = scene;
  const id = seed.add(elementType as 'BOARD', boardId, { content });
  const change = (from: string, to: string) => ({ type: 'ELEMENT_UPDATE', updates: [{ id, ...edit(from, to) }] });
  const read = () => JSON.stringify(stored(id)?.content);
  const withoutExpectations = ({ updates, ...action }: ReturnType<typeof change>) => ({
    ...action,
    updates: updates.map((update) => ({ ...update, expected: undefined })),
  });

  await bob.send(withoutExpectations(change('Oak', 'Elm')));
  await ann.send({ ...withoutExpectations(change('Oak', 'Ash')), ...step });
  expect(read()).toContain('Ash');
  await ann.take();
  await ann.send(undo(change('Ash', 'Oak')));
  expect(read()).toContain('Elm');
  expect(await ann.take()).toContainEqual(expect.objectContaining({ type: 'ELEMENT_FORCE_LOAD', id: boardId }));
});

it('gives a note back the place where its step had found it, though its window had not heard of that', async ({
  scene,
}) => {
  const { ann, bob, boardId, noteId, stored } = scene;
  const moveTo = (x: number) => move(noteId, onCanvas(boardId, x));
  await bob.send(moveTo(40));
  await ann.send({ ...moveTo(80), ...step });
  await ann.take();
  await ann.send(undo(moveTo(0)));
  expect(stored(noteId)?.location?.position).toMatchObject({ x: 40 });
  expect(await ann.take()).toContainEqual(expect.objectContaining({ type: 'ELEMENT_FORCE_LOAD', id: boardId }));
  await ann.send(undo(moveTo(80)));
  expect(stored(noteId)?.location?.position).toMatchObject({ x: 80 });
});

const named = (name: string, value: string) => ({ caption: toText(name), showCaption: true, color: { hex: value } });

it.for<[string, object, object, object]>([
  ['LINE', { lineLabel: null, lineLabelEnabled: false }, { lineLabel: 'His' }, { lineLabel: 'Hers' }],
  ['BOARD', { welcomeMessage: null, showWelcomeMessage: false }, { welcomeMessage: 'His' }, { welcomeMessage: 'Hers' }],
  ['TASK', { dueDate: null, showDueDate: false }, { dueDate: '2031-01-01' }, { dueDate: '2032-01-01' }],
  ['COLOR_SWATCH', named('Red', '#f00'), named('Green', '#0f0'), named('Blue', '#00f')],
])('shows what it gives back of a %s, or names it right', async ([type, before, his, hers], { scene }) => {
  const { ann, bob, boardId, seed, stored } = scene;
  const id = seed.add(type as 'LINE', boardId, { content: before });
  const shown = Object.fromEntries(Object.keys(before).map((key) => [key, true]));
  const replay = (from: object, to: object) => undo(update(id, to, { expected: { changes: from } }));
  await bob.send(update(id, { ...shown, ...his }));
  await ann.send({ ...update(id, { ...shown, ...hers }), ...step });
  await ann.send(replay({ ...shown, ...hers }, before));
  expect(stored(id)?.content).toMatchObject({ ...shown, ...his });
});

it('takes back a title that was written over that of somebody else, in the middle of its step', async ({ scene }) => {
  const { ann, bob, noteId, stored } = scene;
  await ann.send({ ...update(noteId, { color: 'red' }), ...step });
  await bob.send(update(noteId, { title: 'Ash' }));
  await ann.send({ ...update(noteId, { title: 'Elm' }), ...step });
  const expected = { changes: { color: 'red', title: 'Elm' } };
  await ann.send(undo(update(noteId, { color: null, title: null }, { expected })));
  expect(stored(noteId)?.content).toMatchObject({ color: null, title: 'Ash' });
});

it('takes back and repeats a step that has written the same title twice', async ({ scene }) => {
  const { ann, noteId, stored } = scene;
  const change = (from: string, to: string) =>
    update(noteId, { title: to }, { expected: { changes: { title: from } } });
  await ann.send(update(noteId, { title: 'Oak' }));
  for (const title of ['Elm', 'Ash']) await ann.send({ ...update(noteId, { title }), ...step });
  expect(await ann.send(undo(change('Ash', 'Elm'), change('Elm', 'Oak')))).toEqual({ status: 200 });
  expect(stored(noteId)?.content?.title).toBe('Oak');
  await ann.send(undo(change('Oak', 'Elm'), change('Elm', 'Ash')));
  expect(stored(noteId)?.content?.title).toBe('Ash');
});

it('leaves a new board that somebody else has filled from a template', async ({ scene }) => {
  const { ann, bob, boardId, newId, seed, stored } = scene;
  const templateId = seed.add('BOARD', boardId);
  seed.add('CARD', templateId, { content: words });
  const id = newId();
  await ann.send({ ...create(id, boardId, 'BOARD'), ...step });
  const copy = { originalElementId: templateId, newElementId: id, newElementLocation: onCanvas(boardId) };
  await bob.send({ type: 'ELEMENT_DUPLICATE_CONTENTS', elements: [copy] });
  expect(await ann.send(undo({ ...remove(id), isUndoOrRedo: true }))).toEqual({ status: 200, leftOutIds: [id] });
  expect(stored(id)?.location?.section).toBe('CANVAS');
});

it('reads of the log only what concerns an element, and once, however often an undo names it', async ({ scene }) => {
  const { eve, ann, homeId, seed, stores } = scene;
  const getWorkSince = vi.spyOn(stores.editLog, 'getWorkSince');
  const query = vi.spyOn(stores.db, 'all');
  stores.editLog.getWorkSince(homeId, eve);
  const [sql, ...values] = query.mock.lastCall ?? [''];
  const plan = stores.db.all<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, ...values);
  expect(plan.map(({ detail }) => detail).join()).toMatch(/^(?!.*SCAN (edits|elements)).*SEARCH edits/);

  getWorkSince.mockClear();
  const made = undo(...Array.from({ length: 500 }, () => ({ type: 'UNKNOWN', id: homeId })));
  await eve.send(made);
  expect(getWorkSince).not.toHaveBeenCalled();
  await ann.send(made);
  expect(getWorkSince).toHaveBeenCalledTimes(1);

  getWorkSince.mockClear();
  const ids = Array.from({ length: 5 }, () => seed.add('CARD', homeId));
  const retypes = ids.map((id) => retype(id, 'TASK_LIST', 'DOCUMENT'));
  expect(await ann.send(undo(...retypes))).toEqual({ status: 200, leftOutIds: ids });
  expect(getWorkSince).toHaveBeenCalledTimes(ids.length);
});

it('leaves a value to who has written it last, though the rest of its step goes back and forth', async ({ scene }) => {
  const { ann, bob, noteId, stored } = scene;
  const [before, after] = [
    { title: 'Oak', color: null },
    { title: 'Elm', color: 'red' },
  ];
  await ann.send({ ...update(noteId, after), ...step });
  await bob.send(update(noteId, { title: 'Oak' }));
  await ann.send(undo(update(noteId, before, { expected: { changes: after } })));
  await ann.send(undo(update(noteId, after, { expected: { changes: before } })));
  expect(stored(noteId)?.content).toMatchObject({ title: 'Oak', color: 'red' });
});

it('tells nobody of a value that is left alone and already as it is to be', async ({ scene }) => {
  const { ann, bob, noteId } = scene;
  await ann.send({ ...update(noteId, { title: 'Elm', color: null }), ...step });
  await bob.send(update(noteId, { title: 'Oak', color: null }));
  const redo = (changes: object) => ann.send(undo(update(noteId, changes, { expected: { changes: { color: null } } })));
  expect(await redo({ color: null })).toEqual({ status: 200 });
  expect(await redo({ color: 'red' })).toEqual({ status: 200, leftOutIds: [noteId] });
});

it('takes an edit whose step cannot be read', async ({ scene: { ann, noteId } }) => {
  expect(await ann.send({ ...update(noteId, words), ...step, step: 1.5 })).toEqual({ status: 200 });
});

it('goes by what an undo does, whatever else stands in it', async ({ scene }) => {
  const { ann, bob, boardId, homeId, seed, stored } = scene;
  const id = seed.add('CARD', homeId);
  await ann.send({ ...move(id, onCanvas(boardId)), ...step });
  await bob.send(update(id, words));

  const goBack = { type: 'ELEMENT_MOVE_AND_UPDATE', id, location: onCanvas(homeId), changes: {} };
  for (const lists of [{ moves: [] }, { moves: 0, updates: [{}] }])
    expect(await ann.send({ ...goBack, ...lists, ...step, isReplay: true })).toEqual({ status: 200, leftOutIds: [id] });
  expect(stored(id)?.location?.parentId).toBe(boardId);
});
