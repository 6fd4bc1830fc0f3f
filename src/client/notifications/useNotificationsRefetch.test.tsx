import { act, renderHook } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it, vi } from 'vitest';
import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { createAppStore } from '../store/createAppStore.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { stateAfter } from '../testing/stateAfter.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { fetchedAsyncResource } from '../utils/services/http/asyncResource/asyncResourceActions.ts';
import { http } from '../utils/services/http/http.ts';
import { socketConnect, socketInterruption } from '../utils/socket/socketActions.ts';
import { notificationsFilteringMiddleware } from './notificationsFilteringMiddleware.ts';
import { getNotifications } from './notificationsSelector.ts';
import { useNotificationsRefetch } from './useNotificationsRefetch.ts';

vi.mock('../utils/services/http/http.ts');
vi.mock('./notificationDataFetchActions.ts', () => ({ fetchReferencedNotificationsData: () => () => {} }));

it.each([
  [10 * SECOND, 'stood open', 0],
  [20 * MINUTE, 'stood open', 1],
  [10 * SECOND, 'was opened meanwhile', 1],
  [0, 'is being opened', 1],
])('after %i ms without the service, on a board that %s, keeps %i comment', async (lapse, past, count) => {
  const comment = { _id: 'comment', type: 'COMMENT', userId: 'ada', elementId: 'board', timestamp: 5 };
  vi.mocked(http, { partial: true }).mockResolvedValue({ data: { notifications: [comment], hasMore: false } });
  const store = createAppStore(
    [createThunkMiddleware(), notificationsFilteringMiddleware],
    stateAfter(setCurrentUser({ _id: 'ada' }), currentBoardIdSet({ boardId: 'board' })),
  );
  if (past === 'stood open') store.dispatch(fetchedAsyncResource('notifications', undefined, { fetchedTime: 1 }));
  renderHook(useNotificationsRefetch, {
    wrapper: ({ children }) => <Provider store={store}>{children}</Provider>,
  });
  await act(async () => {
    if (lapse) store.dispatch(socketInterruption(MINUTE));
    store.dispatch(socketConnect(MINUTE + lapse));
  });
  expect(getNotifications(store.getState())).toHaveLength(count);
});
