import { UnsecuredJWT } from 'jose';
import { expect, it, vi } from 'vitest';
import { currentBoardIdSet } from '../currentBoard/currentBoardIdActions.ts';
import { createAppStore } from '../store/createAppStore.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { setPermissionToken } from '../utils/permissions/permissionsActions.ts';
import { http } from '../utils/services/http/http.ts';
import { fetchUsersActivity } from './userService.ts';

vi.mock('../utils/services/http/http.ts');

it('asks who is on a board with the link that leads there, and not with all that were ever followed', async () => {
  vi.mocked(http, { partial: true }).mockResolvedValue({ data: { users: {}, disconnectedUserIds: [] } });
  const makeToken = (boardId: string) =>
    new UnsecuredJWT({ permissionId: `to ${boardId}`, aclId: `p_${boardId}`, boardId }).encode();
  const store = createAppStore([createThunkMiddleware()]);
  for (const boardId of ['pond', 'shed']) store.dispatch(setPermissionToken({ token: makeToken(boardId) }));
  store.dispatch(currentBoardIdSet({ boardId: 'shed' }));

  await store.dispatch(fetchUsersActivity());
  expect(http).toHaveBeenCalledWith(
    expect.objectContaining({ params: expect.objectContaining({ boardId: 'shed', tokens: makeToken('shed') }) }),
  );
});
