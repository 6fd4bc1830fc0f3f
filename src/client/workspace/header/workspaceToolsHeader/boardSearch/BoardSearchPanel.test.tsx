import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderWithStores } from '../../../../testing/renderWithStores.tsx';
import { BoardSearchPanel } from './BoardSearchPanel.tsx';
import { useBoardSearchState } from './useBoardSearchState.ts';

const http = vi.hoisted(() => vi.fn());
vi.mock('../../../../utils/services/http/http.ts', () => ({ http }));
vi.mock('./useFetchHistoryOnMount.ts', () => ({ useFetchHistoryOnMount: () => true }));

Element.prototype.scrollTo = () => {};

const Panel = () => <BoardSearchPanel searchState={useBoardSearchState()} />;

it('offers to repeat a search that has failed', async () => {
  http.mockRejectedValue(new Error('offline'));
  renderWithStores(<Panel />);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'fern' } });
  const retry = await screen.findByRole('button', { name: 'Try again' });

  http.mockResolvedValue({ data: { results: [], offset: 0, size: 0, total: 0, sort: 'viewed', timestamp: 1 } });
  fireEvent.click(retry);
  await screen.findByText('No results found for ‘fern’');
  expect(screen.queryByRole('alert')).toBeNull();
});
