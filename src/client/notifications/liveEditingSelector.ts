import { groupBy } from 'es-toolkit';
import { getUserCurrentBoardId, getUserId } from '#common/users/utils/userPropertyUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { getUsers } from '../user/usersSelector.ts';
import { isOnline } from '../user/userUtil.ts';

/** The service names a user's board only to those who may read it, so each of these boards is a shared one. */
export const getActiveUsersByCollaborativeBoards = createShallowSelector(getUsers, getCurrentUserId, (users, ownId) => {
  const active = [...users.values()].filter(
    (user) => getUserId(user) !== ownId && isOnline(user) && getUserCurrentBoardId(user),
  );
  return Object.entries(groupBy(active, (user) => getUserCurrentBoardId(user) ?? '')).map(([boardId, viewers]) => ({
    boardId,
    userIds: viewers.flatMap((user) => getUserId(user) ?? []),
  }));
});
