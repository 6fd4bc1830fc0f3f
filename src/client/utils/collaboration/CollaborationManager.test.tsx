import { act, fireEvent, render } from '@testing-library/react';
import { Provider } from 'react-redux';
import { beforeEach, expect, it, vi } from 'vitest';
import { ElementType } from '#common/elements/elementTypes.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { userNavigate } from '#common/users/userNavigationActions.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { refreshBoard } from '../../element/board/boardService.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { fetchedAsyncResource } from '../services/http/asyncResource/asyncResourceActions.ts';
import { selectIsSocketConnected, selectSocketChannels } from '../socket/socketConnectionSelector.ts';
import { createSocketHarness } from '../socket/testing/socketHarness.ts';
import { CollaborationManager } from './CollaborationManager.tsx';

vi.mock('../../element/board/boardService.ts', () => ({ refreshBoard: vi.fn(() => async () => {}) }));
vi.mock('../../user/userService.ts', () => ({
  fetchUsersActivity: () => async () => {},
  fetchUsersById: () => async () => {},
}));

beforeEach(() => void vi.mocked(refreshBoard).mockClear());

async function openWorkspace() {
  const harness = createSocketHarness();
  const { store } = harness;
  store.dispatch(
    loadTestElements(
      { id: 'home', elementType: ElementType.BOARD_TYPE, acl: { ann: 31 } },
      { id: 'inner', elementType: ElementType.BOARD_TYPE, location: onCanvas('home') },
    ),
  );
  harness.signIn('ann');
  harness.lines[0]?.onConnect();
  await vi.waitUntil(() => selectIsSocketConnected(store.getState()));

  const { rerender } = render(null);
  function visit(boardId: string) {
    store.dispatch(currentBoardIdSet({ boardId }));
    rerender(
      <Provider store={store}>
        <CollaborationManager currentBoardId={boardId}>{null}</CollaborationManager>
      </Provider>,
    );
  }
  visit('home');
  return { ...harness, visit, channels: () => selectSocketChannels(store.getState()).toArray() };
}

it('listens to the current board, to other people, and to a board on it where one of them is', async () => {
  const { store, channels } = await openWorkspace();
  expect(channels()).toEqual(['home', 'ann', 'home-LIVE', 'ann-PERSONAL']);

  const arrival = userNavigate({ userId: 'bob', newBoardId: 'inner', previousBoardId: null, persist: false });
  act(() => void store.dispatch({ ...arrival, remote: true }));
  expect(channels().slice(4)).toEqual(['inner', 'bob']);
});

it('stays on the ten boards that were visited last', async () => {
  const { visit, channels } = await openWorkspace();
  const boardIds = Array.from({ length: 12 }, (_, index) => `board${index}`);
  for (const boardId of boardIds) act(() => visit(boardId));

  expect(channels().sort()).toEqual([...boardIds.slice(2), 'board11-LIVE', 'ann', 'ann-PERSONAL'].sort());
});

it('refreshes a board on entering it only when nobody was listening to it', async () => {
  const { store, visit } = await openWorkspace();
  act(() => void store.dispatch(fetchedAsyncResource('boards', ['home', 'inner'], { fetchedTime: Date.now() })));
  act(() => visit('inner'));
  act(() => visit('home'));

  expect(vi.mocked(refreshBoard).mock.calls).toEqual([[{ boardId: 'inner' }]]);
});

it('says where the user is, and sends one heartbeat for a burst of activity', async () => {
  const { dispatched } = await openWorkspace();
  fireEvent.keyDown(document.body);
  fireEvent.pointerMove(document.body);

  expect(dispatched.filter(({ sync }) => sync).map(({ type }) => type)).toEqual([
    'USER_NAVIGATE',
    'USER_ACTIVITY_HEARTBEAT',
  ]);
});
