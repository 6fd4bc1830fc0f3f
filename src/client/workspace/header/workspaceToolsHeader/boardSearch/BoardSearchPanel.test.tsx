import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { loadUser } from '#client/user/userActions.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { BoardSearchPanel } from './BoardSearchPanel.tsx';
import { useBoardSearchState } from './useBoardSearchState.ts';

const http = vi.hoisted(() => vi.fn());
vi.mock('#client/utils/services/http/http.ts', () => ({ http }));
vi.mock('./useFetchHistoryOnMount.ts', () => ({ useFetchHistoryOnMount: () => true }));

Element.prototype.scrollTo = () => {};
const scrollIntoView = vi.fn();
Element.prototype.scrollIntoView = scrollIntoView;

const Panel = () => <BoardSearchPanel searchState={useBoardSearchState()} />;

it('offers to repeat a search that has failed', async () => {
  http.mockRejectedValue(new Error('offline'));
  renderWithStores(<Panel />);
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'fern' } });
  const retry = await screen.findByRole('button', { name: 'Try again' });

  http.mockResolvedValue({ data: { results: [], offset: 0, size: 0, total: 0, sort: 'viewed', timestamp: 1 } });
  fireEvent.click(retry);
  const notice = await screen.findByText('No results found for "fern"');
  expect(screen.getAllByRole('status').some((status) => status.contains(notice))).toBe(true);
  expect(screen.queryByRole('alert')).toBeNull();
  expect(screen.queryByText(/^Sorted by/)).toBeNull();
});

it('counts shortcuts among the boards of a result, and names the result that the keys have reached', async () => {
  initialiseElementTypes();
  const found = { _id: 'pond', board: { _id: 'pond' }, innerHits: [], ancestors: [], userIds: [], viewedTime: 1 };
  const results = [{ ...found, elementCounts: { ALIAS: 1, BOARD: 2, CARD: 1 } }];
  http.mockResolvedValue({ data: { results, offset: 0, size: 1, total: 1, sort: 'viewed', timestamp: 1 } });

  renderWithStores(<Panel />);
  const field = screen.getByRole('textbox');
  fireEvent.change(field, { target: { value: 'fern' } });
  await screen.findByText('3 boards, 1 note');

  fireEvent.keyDown(field, { key: 'ArrowDown' });
  const reachedId = field.getAttribute('aria-activedescendant') ?? '';
  expect(document.getElementById(reachedId)).toBe(screen.getByRole('link', { name: /3 boards, 1 note/ }));
});

it('counts the people of a board for whom there is no place', async () => {
  const userIds = ['ada', 'bob', 'cy', 'dan', 'eve', 'fay', 'gus'];
  const found = { _id: 'pond', board: { _id: 'pond' }, innerHits: [], ancestors: [], elementCounts: {}, viewedTime: 1 };
  const results = [{ ...found, userIds }];
  http.mockResolvedValue({ data: { results, offset: 0, size: 1, total: 1, sort: 'viewed', timestamp: 1 } });
  renderWithStores(<Panel />, ...userIds.map((_id) => loadUser({ _id })));
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'fern' } });

  await screen.findByText('+3');
  expect(document.querySelectorAll('.UserAvatar')).toHaveLength(5);
});

it('brings "Load more" into view for the keys, and keeps what is listed while more is loaded', async () => {
  const found = { _id: 'pond', board: { _id: 'pond', content: { title: 'Pond' } }, viewedTime: 1 };
  const results = [{ ...found, innerHits: [], ancestors: [], userIds: [], elementCounts: {} }];
  http.mockResolvedValue({ data: { results, offset: 0, size: 1, total: 2, sort: 'viewed', timestamp: 1 } });
  renderWithStores(<Panel />);
  const field = screen.getByRole('textbox');
  fireEvent.change(field, { target: { value: 'fern' } });

  const more = await screen.findByRole('button', { name: 'Load more' });
  for (const _step of ['the board', 'the button']) fireEvent.keyDown(field, { key: 'ArrowDown' });
  expect(scrollIntoView.mock.contexts.at(-1)).toBe(more);

  http.mockReturnValue(new Promise(() => {}));
  fireEvent.click(more);
  expect(screen.getByRole('button', { name: /Load more/, busy: true })).toBeTruthy();
  expect(screen.getByText('Pond')).toBeTruthy();
});
