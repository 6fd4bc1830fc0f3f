import { expect } from 'vitest';
import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { batch, it, move, onCanvas, type Scene, update } from '../../../testing/sharedBoard.ts';

const words = { textContent: toText('Call Ben') };
const step = { step: 7, user: { clientId: 'window' } };
const undo = (...actions: object[]) => ({
  ...batch(...actions.map((each) => ({ ...each, ...step }))),
  ...step,
  isReplay: true,
});

type Deed = (scene: Scene, id: string) => Promise<unknown>;

it.for<[string, Deed, (scene: Scene) => string, 'stays' | 'goes']>([
  ['words', ({ bob }, id) => bob.send(update(id, words)), ({ homeId }) => homeId, 'stays'],
  [
    'words by a link',
    async ({ eve, stores, seed, boardId }, id) => {
      const link = seed.publish(boardId, { value: 15 });
      stores.history.recordView(eve.userId, boardId, 1, link.id);
      const tokens = [await stores.permissionTokens.issue(link)];
      expect(await eve.send({ ...update(id, words), tokens })).toEqual({ status: 200 });
    },
    ({ homeId }) => homeId,
    'stays',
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
  await ann.send(undo(change('Ash', 'Oak')));
  expect(read()).toContain('Elm');
});
