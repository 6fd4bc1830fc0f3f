import { expect, it, vi } from 'vitest';
import { addOrUpdateNotifications, removeNotifications } from '#common/notifications/notificationActions.ts';
import { createBoardStore } from '../testing/boardStore.ts';
import { loadUser } from '../user/userActions.ts';
import { associatePermissionIdToBoard } from '../utils/permissions/permissionsActions.ts';
import { getClosestPermissionId } from '../utils/permissions/permissionsSelector.ts';
import { fetchReferencedNotificationsData } from './notificationDataFetchActions.ts';
import { notificationsDataFetchMiddleware } from './notificationsDataFetchMiddleware.ts';

vi.mock('../utils/services/http/http.ts', () => ({ http: vi.fn().mockRejectedValue(new Error('offline')) }));

it('opens a board through its newest link, and leaves one through which it was opened alone', async () => {
  const { dispatch, getState } = createBoardStore();
  const tell = (elementId: string, timestamp: number, permissionId: string) =>
    ({
      _id: permissionId,
      type: 'BOARD_UPDATE',
      userId: 'ada',
      elementId,
      timestamp,
      details: { permissionId },
    }) as const;

  dispatch(associatePermissionIdToBoard({ boardId: 'pond', permissionId: 'followed' }));
  const notifications = [tell('shed', 3, 'new'), tell('pond', 2, 'other'), tell('shed', 1, 'replaced')];
  await dispatch(fetchReferencedNotificationsData({ notifications }));

  expect(getClosestPermissionId(getState(), { elementId: 'shed' })).toBe('new');
  expect(getClosestPermissionId(getState(), { elementId: 'pond' })).toBe('followed');
});

const tellOfComment = (timestamp: number) =>
  addOrUpdateNotifications({
    userId: 'ada',
    notifications: [{ _id: 'n', type: 'COMMENT', userId: 'ada', elementId: 'pond', timestamp, actorIds: ['bob'] }],
  });

it('shows a notification once its people are known, and the next of them at once', async () => {
  const { dispatch, getState } = createBoardStore();
  const next = vi.fn();
  const arrive = notificationsDataFetchMiddleware({ dispatch, getState })(next);
  const arrival = tellOfComment(1);

  arrive(arrival);
  expect(next).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(next).toHaveBeenCalledWith(arrival));

  dispatch(loadUser({ _id: 'bob' }));
  arrive(arrival);
  expect(next).toHaveBeenCalledTimes(2);
});

it('keeps the order of what is told of a notification while its people are loading', async () => {
  const { dispatch, getState } = createBoardStore();
  const next = vi.fn();
  const arrive = notificationsDataFetchMiddleware({ dispatch, getState })(next);
  const told = [tellOfComment(1), tellOfComment(2), removeNotifications({ userId: 'ada', notificationIds: ['n'] })];

  for (const action of told) arrive(action);
  await vi.waitFor(() => expect(next).toHaveBeenCalledTimes(3));
  expect(next.mock.calls.flat()).toEqual(told);
});
