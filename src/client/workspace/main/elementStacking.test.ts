import { expect, it } from 'vitest';
import { buildElement } from '#common/elements/testing/elementBuilder.ts';
import { getElementSortIndexMap } from './elementStacking.ts';

/** "A" is a note, "L:A-B" the line L from A to B. */
function parseElement(text: string) {
  const [id, startId, endId] = text.split(/[:-]/);
  if (!startId) return buildElement({ id });
  return buildElement({
    id,
    elementType: 'LINE',
    content: { start: { elementId: startId }, end: { elementId: endId } },
  });
}

it.each([
  ['keeps a line that lies above its ends', 'A B L:A-B', {}, { A: 10, B: 20, L: 30 }],
  ['lifts lines just above their higher end, in order', 'A L:A-B M:B-A B', {}, { A: 10, L: 41, M: 42, B: 40 }],
  ['lifts a line above the column in which it ends', 'A L:A-inB B', {}, { A: 10, L: 31, B: 30 }],
  ['puts a line with unknown ends at the back', 'A L:X-Y', {}, { A: 10, L: 1 }],
  ['raises a selected line, but no selected note', 'A L:A-B B', { selected: ['A', 'L'] }, { A: 10, L: 50, B: 30 }],
  [
    'raises the edited note above a selected line',
    'A B L:A-B',
    { selected: ['L'], raisedId: 'A' },
    { A: 70, B: 20, L: 60 },
  ],
  ['has no entry for an edited element elsewhere', 'A', { raisedId: 'X' }, { A: 10 }],
])('%s', (_name, canvas, { selected, raisedId }: { selected?: string[]; raisedId?: string }, expected) => {
  const state = { raisedId, selectedIds: new Set(selected), parentIdMap: { inB: 'B' } };
  expect(getElementSortIndexMap(canvas.split(' ').map(parseElement), state)).toEqual(expected);
});
