import { compact } from 'es-toolkit';
import { expect, it } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { getCopyOffset } from './elementShortcutActions.ts';

it.each([
  ['a tile below, when its row is full', 'BOARD', [4, 0], [18, 2], [31, 0], { x: 0, y: 9 }],
  ['a tile into a gap', 'BOARD', [4, 0], [40, 0], [18, 20], { x: 16, y: 0 }],
  ['a note onto the edge of its original', 'CARD', [4, 0], [18, 0], [31, 0], { x: 2, y: 2 }],
  ['a note beyond its earlier copies', 'CARD', [4, 0], [6, 2], [8, 4], { x: 6, y: 6 }],
] as const)('copies %s', (_case, elementType, place, neighbour, other, offset) => {
  const elements = [place, neighbour, other].map(([x, y], index) => ({
    id: `e${index}`,
    elementType,
    location: onCanvas('board', x, y),
    content: { width: 10 },
  }));
  const { getState, element } = createBoardStore(...elements);
  expect(getCopyOffset(getState(), compact([element('e0')]))).toEqual(offset);
});
