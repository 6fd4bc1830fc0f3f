import { expect } from 'vitest';
import { inTrash, it, onCanvas, type Scene, step } from '#server/testing/sharedBoard.ts';
import { REPLAY_FACTOR } from './limitReading.ts';

it.for<[string, (scene: Scene) => object]>([
  ['to another board', ({ homeId }) => onCanvas(homeId)],
  ['into the trash', ({ boardId }) => inTrash(boardId)],
])('leaves room to take back each step that was not too much: a move %s', async ([, getTarget], { scene }) => {
  const { ann, boardId, seed, stores } = scene;
  const [source, target] = [onCanvas(boardId), getTarget(scene)];
  const content = { textContent: 'Oak and elm. '.repeat(10_000) };
  const ids = Array.from({ length: 3 }, () => seed.add('CARD', boardId, { content }));
  async function measure(from: object, location: object, isReplay: boolean) {
    const start = stores.elements.getReadLength();
    const moves = ids.map((id) => ({ id, from, location, ...(isReplay && { expected: { location: from } }) }));
    expect(await ann.send({ type: 'ELEMENT_MOVE_MULTI', moves, ...step, isReplay })).toEqual({ status: 200 });
    return stores.elements.getReadLength() - start;
  }
  const done = await measure(source, target, false);
  const [undone, redone] = [await measure(target, source, true), await measure(source, target, true)];
  expect(Math.max(undone, redone)).toBeLessThanOrEqual(REPLAY_FACTOR * done);
});
