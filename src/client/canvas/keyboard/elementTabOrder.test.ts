import { expect, it } from 'vitest';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { getTabOrder } from './elementTabOrder.ts';

it('reads a canvas row by row, and what an open column holds after the column', () => {
  const { getState } = createBoardStore(
    { id: 'second row', location: onCanvas('board', 0, 30) },
    { id: 'right', location: onCanvas('board', 80, 0) },
    { id: 'closed', elementType: 'COLUMN', location: onCanvas('board', 40, 3), content: { collapsed: true } },
    { id: 'unseen', location: inList('closed', 0) },
    { id: 'open', elementType: 'COLUMN', location: onCanvas('board', 0, 5) },
    { id: 'last', location: inList('open', 2) },
    { id: 'first', location: inList('open', 1) },
    { id: 'tile', elementType: 'BOARD', location: onCanvas('board', 40, 30) },
    { id: 'inside', location: onCanvas('tile', 0, 0) },
  );
  expect(getTabOrder(getState())).toEqual(['open', 'first', 'last', 'closed', 'right', 'second row', 'tile']);
});
