import { expect, it } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { fakeResizeObserver } from '../../testing/fakeObservers.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { BoardPreviewCanvas } from './BoardPreviewCanvas.tsx';

it('draws a line above the notes that it joins, as the board does', () => {
  fakeResizeObserver.install();
  const { container } = renderWithStores(
    <BoardPreviewCanvas boardId="board" />,
    loadTestElements(
      {
        id: 'line',
        elementType: 'LINE',
        location: onCanvas('board', 0, 0, 1),
        content: { start: { elementId: 'a' }, end: { elementId: 'b' } },
      },
      { id: 'a', elementType: 'CARD', location: onCanvas('board', 0, 0, 2) },
      { id: 'b', elementType: 'CARD', location: onCanvas('board', 40, 0, 3) },
    ),
  );
  const [line = 0, ...notes] = [...container.querySelectorAll<HTMLElement>('.CanvasElement')].map(({ style }) =>
    Number(style.zIndex),
  );
  expect(line).toBeGreaterThan(Math.max(...notes));
});
