import { expect, it } from 'vitest';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import { getOrderedImageIds } from './imageModalUtils.ts';

const place = (id: string, location: Omit<ElementLocation, 'parentId'>) =>
  toElementRecord({
    id,
    elementType: id === 'column' ? 'COLUMN' : 'IMAGE',
    location: { ...location, parentId: 'parent' },
    content: { image: { width: 1 } },
  });
const onCanvas = (id: string, x: number, y: number) => place(id, { section: 'CANVAS', position: { x, y } });
const listed = (id: string, score: number) => place(id, { section: 'INBOX', position: { score } });

it('leads through the canvas row by row, through a column at its place, and then through the inbox', () => {
  const board = [
    listed('f', 0),
    onCanvas('e', 0, 50),
    onCanvas('d', 80, 0),
    onCanvas('column', 40, 2),
    onCanvas('a', 0, 4),
  ];
  const column = [listed('c', 2), listed('b', 1)];
  expect(getOrderedImageIds('board', (id) => (id === 'board' ? board : column)).join('')).toBe('abcdef');
});
