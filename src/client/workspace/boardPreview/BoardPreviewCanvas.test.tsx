import { waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { LargestImageContext } from '../../element/image/largestImage.ts';
import { initialiseElementTypes } from '../../element/initialiseElementTypes.ts';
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

it('draws the images in columns as sharp as those beside them', async () => {
  initialiseElementTypes();
  fakeResizeObserver.install();
  const content = { image: { regular: 'regular.png', huge: 'huge.png', width: 1600, height: 800 } };
  const { container } = renderWithStores(
    <LargestImageContext value>
      <BoardPreviewCanvas boardId="board" />
    </LargestImageContext>,
    loadTestElements(
      { id: 'photo', elementType: 'IMAGE', location: onCanvas('board'), content },
      { id: 'column', elementType: 'COLUMN', location: onCanvas('board', 40) },
      { id: 'portrait', elementType: 'IMAGE', location: inList('column'), content },
    ),
  );
  const getSources = () => [...container.querySelectorAll('img')].map((image) => image.getAttribute('src'));
  await waitFor(() => expect(getSources()).toEqual(['huge.png', 'huge.png']));
});
