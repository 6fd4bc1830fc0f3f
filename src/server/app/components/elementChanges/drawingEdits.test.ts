import { expect } from 'vitest';
import { frameAnnotation, getAnnotationPaths } from '#common/drawings/annotations/annotationContent.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { type DrawingPaths, getDrawing } from '#common/drawings/drawingModel.ts';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import { turnDrawing } from '#common/drawings/turnDrawing.ts';
import { it, step, update } from '#server/testing/sharedBoard.ts';

const old = strokeThrough('old', [105, 105], [125, 125]);
const anns = strokeThrough('anns', [15, 25], [35, 45]);
const bobs = strokeThrough('bobs', [205, 205], [225, 245]);
const inFrame = (paths: DrawingPaths) => ({ drawing: createDrawing(paths, { width: 400, height: 300 }) });

it.for([
  ['both draw', [old, anns], ['anns'], [old, bobs], ['bobs'], [old, anns, bobs]],
  ['the first erases', [], ['old'], [old, bobs], ['bobs'], [bobs]],
  ['the second erases all that they see', [old, anns], ['anns'], [], ['old'], [anns]],
] as const)(
  'joins two saves of a sketch when %s',
  async ([, first, firstIds, second, secondIds, joined], { scene }) => {
    const { ann, bob, seed, boardId, stored } = scene;
    const id = seed.add('SKETCH', boardId, { content: inFrame([old]) });

    await ann.send(update(id, inFrame(first), { touchedStrokeIds: firstIds }));
    await bob.send(update(id, inFrame(second), { touchedStrokeIds: secondIds }));

    const drawing = getDrawing(stored(id));
    expect(drawing?.paths).toEqual(joined);
    expect(drawing?.svg.match(/<path/g)).toHaveLength(joined.length);
    expect((await ann.take()).at(-1)).toMatchObject({ updates: [{ changes: { drawing } }] });
  },
);

it.for([
  ['before', 'turn', 'stroke'],
  ['after', 'stroke', 'turn'],
] as const)(
  'keeps a stroke on its spot of a picture that somebody else turns just %s its save',
  async ([, ...order], { scene }) => {
    const { ann, bob, seed, boardId, stored } = scene;
    const id = seed.add('IMAGE', boardId, { content: inFrame([old]) });
    const getTurned = (paths: DrawingPaths) => {
      const drawing = getDrawing({ content: inFrame(paths) });
      return drawing && turnDrawing(drawing, -90);
    };
    const imageEditorData = { x: 0, y: 0, width: 300, height: 400, rotate: -90 };
    const sends = {
      turn: () => ann.send(update(id, { imageEditorData, drawing: getTurned([old]) }, { touchedStrokeIds: [] })),
      stroke: () => bob.send(update(id, inFrame([old, bobs]), { touchedStrokeIds: ['bobs'], imageRotation: 0 })),
    };

    for (const edit of order) await sends[edit]();
    expect(getDrawing(stored(id))).toEqual(getTurned([old, bobs]));
  },
);

const GRID_SIZE = 10;
function place(parentId: string, ...paths: DrawingPaths) {
  const { position, content } = frameAnnotation(paths, GRID_SIZE) ?? {};
  return { location: { parentId, section: 'CANVAS', position } as const, content };
}
const save = (id: string, { location, content }: ReturnType<typeof place>, touchedStrokeId: string) =>
  ({ type: 'ELEMENT_MOVE_AND_UPDATE', id, location, changes: content, touchedStrokeIds: [touchedStrokeId] }) as const;

it('leaves every stroke where it was drawn when two saves of an annotation cross', async ({ scene }) => {
  const { ann, bob, seed, boardId, stored } = scene;
  const id = seed.add('ANNOTATION', boardId, place(boardId, old));

  await ann.send(save(id, place(boardId, old, anns), 'anns'));
  await bob.send(save(id, place(boardId, old, bobs), 'bobs'));

  expect(getAnnotationPaths(stored(id), GRID_SIZE)).toEqual([old, anns, bobs]);
  expect((await ann.take()).at(-1)).toMatchObject({ location: { position: { x: 1, y: 2 } } });
});

it('takes back a stroke in a sketch in which somebody else draws, too', async ({ scene }) => {
  const { ann, bob, seed, boardId, stored } = scene;
  const id = seed.add('SKETCH', boardId, { content: inFrame([old]) });
  await ann.send({ ...update(id, inFrame([old, anns]), { touchedStrokeIds: ['anns'] }), ...step });
  await bob.send(update(id, inFrame([old, anns, bobs]), { touchedStrokeIds: ['bobs'] }));
  const undo = update(id, inFrame([old]), { touchedStrokeIds: ['anns'], expected: {} });
  expect(await ann.send({ ...undo, ...step, isReplay: true })).toEqual({ status: 200 });
  expect(getDrawing(stored(id))?.paths).toEqual([old, bobs]);
});

it('leaves a stroke to who has changed it last', async ({ scene }) => {
  const { ann, bob, seed, boardId, stored } = scene;
  const paint = (color: string | null) => place(boardId, { ...old, color });
  const id = seed.add('ANNOTATION', boardId, paint(null));
  await ann.send({ ...save(id, paint('red'), 'old'), ...step });
  await bob.send(save(id, paint('blue'), 'old'));
  await ann.send({ ...save(id, paint(null), 'old'), expected: {}, ...step, isReplay: true });
  expect(getDrawing(stored(id))?.paths).toMatchObject([{ color: 'blue' }]);
});

it('gives an annotation back the size to which it was drawn out before a stroke that is undone', async ({ scene }) => {
  const { ann, seed, boardId, stored } = scene;
  const { location, content } = place(boardId, old);
  const drawnOut = { location, content: content && { ...content, width: 9 } };
  const id = seed.add('ANNOTATION', boardId, drawnOut);
  const shown = getAnnotationPaths(drawnOut, GRID_SIZE);

  await ann.send({ ...save(id, place(boardId, ...shown, anns), 'anns'), ...step });
  await ann.send({ ...save(id, drawnOut, 'anns'), expected: {}, ...step, isReplay: true });
  expect(stored(id)).toMatchObject(drawnOut);
});

it('undoes only its own strokes of an annotation that somebody else has widened just before', async ({ scene }) => {
  const { ann, bob, seed, boardId, stored } = scene;
  const left = place(boardId, old, anns);
  const id = seed.add('ANNOTATION', boardId, left);

  await bob.send(save(id, place(boardId, old, anns, bobs), 'bobs'));
  const expected = { location: left.location, changes: { width: left.content?.width } };
  await ann.send({ ...save(id, place(boardId, old), 'anns'), isUndo: true, expected });

  expect(getAnnotationPaths(stored(id), GRID_SIZE)).toEqual([old, bobs]);
});

it('leaves an annotation alone in an undo that somebody else has just put on another board', async ({ scene }) => {
  const { ann, bob, seed, boardId, stored } = scene;
  const otherId = seed.add('BOARD', boardId);
  const left = place(boardId, old, anns);
  const id = seed.add('ANNOTATION', boardId, left);

  const there = { ...left.location, parentId: otherId };
  await bob.send({ type: 'ELEMENT_MOVE_MULTI', moves: [{ id, location: there, from: left.location }] });
  const expected = { location: left.location, changes: { width: left.content?.width } };
  await ann.send({ ...save(id, place(boardId, old), 'anns'), isUndo: true, expected });

  expect(stored(id)).toMatchObject({ location: { parentId: otherId }, content: left.content });
});
