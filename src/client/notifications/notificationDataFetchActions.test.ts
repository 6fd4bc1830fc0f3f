import { expect, it, vi } from 'vitest';
import { createBoardStore } from '../testing/boardStore.ts';
import { associatePermissionIdToBoard } from '../utils/permissions/permissionsActions.ts';
import { getClosestPermissionId } from '../utils/permissions/permissionsSelector.ts';
import { fetchReferencedNotificationsData } from './notificationDataFetchActions.ts';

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
