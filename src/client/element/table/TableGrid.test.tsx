import { act, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it, vi } from 'vitest';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { TableGrid } from './TableGrid.tsx';

it('shows the new day in a table that stays open over midnight', () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 4, 23, 59, 30) });
  const table = { data: [[{ value: '=DAY(TODAY())' }]], colWidthsGU: [10] };
  render(
    <Provider store={createBoardStore()}>
      <TableGrid elementId="table" table={table} />
    </Provider>,
  );
  expect(screen.getByRole('cell').textContent).toBe('4');
  act(() => void vi.advanceTimersByTime(MINUTE));
  expect(screen.getByRole('cell').textContent).toBe('5');
  vi.useRealTimers();
});
