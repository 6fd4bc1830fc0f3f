import { groupBy } from 'es-toolkit';
import { getUserCurrentBoardId, getUserId } from '#common/users/utils/userPropertyUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { getOnlineUsers } from '../utils/collaboration/remoteUsersSelector.ts';

export const getActiveUsers = createShallowSelector(getOnlineUsers, getCurrentUserId, (users, currentUserId) =>
  users.filter((user) => getUserId(user) !== currentUserId),
);

/** The service names a user's board only to those who may read it, so each of these boards is a shared one. */
const getActiveUsersOnCollaborativeBoards = createShallowSelector(getActiveUsers, (users) =>
  users.filter((user) => getUserCurrentBoardId(user)),
);

export const getActiveUsersOnCollaborativeBoardsCount = (state: RootState) =>
  getActiveUsersOnCollaborativeBoards(state).size;

export const getActiveUsersByCollaborativeBoards = createShallowSelector(
  getActiveUsersOnCollaborativeBoards,
  (active) =>
    Object.entries(groupBy([...active.values()], (user) => getUserCurrentBoardId(user) ?? '')).map(
      ([boardId, users]) => ({ boardId, users }),
    ),
);
