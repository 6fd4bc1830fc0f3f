import { expect } from 'vitest';
import { frameAnnotation, getAnnotationPaths } from '#common/drawings/annotations/annotationContent.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { type DrawingPaths, getDrawing } from '#common/drawings/drawingModel.ts';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import { turnDrawing } from '#common/drawings/turnDrawing.ts';
import { it, update } from '../../../testing/sharedBoard.ts';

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

it('leaves every stroke where it was drawn when two saves of an annotation cross', async ({ scene }) => {
  const { ann, bob, seed, boardId, stored } = scene;
  const gridSize = 10;
  function place(...paths: DrawingPaths) {
    const { position, content } = frameAnnotation(paths, gridSize) ?? {};
    return { location: { parentId: boardId, section: 'CANVAS', position } as const, content };
  }
  const id = seed.add('ANNOTATION', boardId, place(old));

  for (const [client, stroke] of [
    [ann, anns],
    [bob, bobs],
  ] as const) {
    const { location, content: changes } = place(old, stroke);
    await client.send({ type: 'ELEMENT_MOVE_AND_UPDATE', id, location, changes, touchedStrokeIds: [stroke.id] });
  }

  expect(getAnnotationPaths(stored(id), gridSize)).toEqual([old, anns, bobs]);
  expect((await ann.take()).at(-1)).toMatchObject({ location: { position: { x: 1, y: 2 } } });
});
