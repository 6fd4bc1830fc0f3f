import { expect, it, vi } from 'vitest';
import type { QVElement } from '#common/elements/elementModel.ts';
import { getContentField, getImage, getLocation, isLocked } from '#common/elements/utils/elementPropertyUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { replaceImageByElement } from './imageActions.ts';

const at = (x: number) => ({ parentId: 'board', section: 'CANVAS', position: { x, y: 0, score: x } }) as const;

async function dropOn(target: Partial<QVElement>) {
  const edges = { start: { elementId: 'target', snapped: true }, end: { x: 0, y: 9 } };
  const store = createBoardStore(
    { id: 'target', location: at(10), ...target },
    { id: 'dropped', elementType: 'IMAGE', location: at(50), content: { image: { original: 'new' } } },
    { id: 'line', elementType: 'LINE', location: at(0), content: edges },
  );
  const isTrashed = (id: string) => getLocation(store.element(id))?.section === 'TRASH';
  store.dispatch(replaceImageByElement(store.element('target') ?? {}, store.element('dropped') ?? {}));
  await vi.waitUntil(() => isTrashed('target') || isTrashed('dropped'));
  return { ...store, isTrashed, getLineStart: () => getContentField(store.element('line'), 'start') };
}

it("gives a dropped image the other's place, lock and lines, in one undo step", async () => {
  const content = { image: { original: 'old' }, locked: true };
  const { element, dispatch, isTrashed, getLineStart } = await dropOn({ elementType: 'IMAGE', content });
  const describeImage = (id: string) => [getLocation(element(id))?.position?.x, isLocked(element(id))];
  expect([describeImage('dropped'), isTrashed('target')]).toEqual([[10, true], true]);
  expect(getLineStart()).toMatchObject({ elementId: 'dropped' });

  dispatch(undoAction());
  expect(['target', 'dropped'].map(describeImage)).toEqual([
    [10, true],
    [50, false],
  ]);
  expect(getLineStart()).toMatchObject({ elementId: 'target' });
});

it('gives a link only the picture, in one undo step', async () => {
  const { element, dispatch, isTrashed } = await dropOn({
    elementType: 'LINK',
    content: { image: { regular: 'old' } },
  });
  expect([getImage(element('target')), isTrashed('dropped')]).toEqual([{ original: 'new' }, true]);

  dispatch(undoAction());
  expect([getImage(element('target')), isTrashed('dropped')]).toEqual([{ regular: 'old' }, false]);
});
