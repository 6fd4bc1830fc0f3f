import { render, screen } from '@testing-library/react';
import { range } from 'es-toolkit';
import { expect, it, vi } from 'vitest';
import { manuallyReportError } from '../analytics/errorReporting.ts';
import { getCanvasReturnState, saveCanvasReturnState } from './canvasReturnStateService.ts';
import { CanvasErrorBoundary } from './error/CanvasErrorBoundary.tsx';

vi.mock('../analytics/errorReporting.ts');

it('remembers the hundred boards that were saved last', () => {
  for (const index of [...range(100), 0, 100]) saveCanvasReturnState(`board${index}`, { scrollTop: index });
  expect(['board0', 'board1', 'board2'].map((id) => getCanvasReturnState(id)?.scrollTop)).toEqual([0, undefined, 2]);
});

it.each(['{broken', 'null'])('starts afresh from the stored text %s', (text) => {
  localStorage.setItem('quorvine.returnState', text);
  expect(getCanvasReturnState('board')).toBeUndefined();
  saveCanvasReturnState('board', { scrollTop: 1 });
  expect(getCanvasReturnState('board')).toEqual({ scrollTop: 1 });
});

it('reports a board that cannot be drawn, and draws the next one', () => {
  function Broken(): never {
    throw new Error('Torn');
  }
  const { rerender } = render(
    <CanvasErrorBoundary currentBoardId="first">
      <Broken />
    </CanvasErrorBoundary>,
    { onCaughtError: () => {} },
  );
  expect(screen.getByLabelText<HTMLTextAreaElement>('Error details').value).toMatch(
    /^The canvas for board "first" could not be rendered\.\n\nTimestamp: .+Z\nError: Error: Torn\nStack: /,
  );
  expect(vi.mocked(manuallyReportError).mock.lastCall?.[0]).toMatchObject({
    errorMessage: 'Error rendering canvas: Error: Torn',
    custom: { boardId: 'first', filename: 'unknown' },
  });

  rerender(<CanvasErrorBoundary currentBoardId="second">Fine</CanvasErrorBoundary>);
  expect(screen.queryByText('Fine')).not.toBeNull();
});
