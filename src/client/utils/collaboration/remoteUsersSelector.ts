import { compact, uniq } from 'es-toolkit';
import { USER_IDLE_TIME } from '#common/users/userConstants.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import type { UsersState } from '../../user/usersReducer.ts';
import { getUsers } from '../../user/usersSelector.ts';
import { isOnline } from '../../user/userUtil.ts';

export const getTrackedUserIds = createShallowSelector(getUsers, (users) => [...users.keys()]);

export const getHasConnectedUsers = (state: RootState) => getUsers(state).size > 1;

const getCurrentlyViewedBoardIds = (users: UsersState) =>
  uniq(compact([...users.values()].map((user) => user.get('currentBoardId'))));

export const getRemoteCurrentlyViewedBoardIds = createShallowSelector(getUsers, getCurrentlyViewedBoardIds);

export const getOnlineUsers = createShallowSelector(getUsers, (users) => users.filter((user) => isOnline(user)));

export const getRemoteActiveCurrentlyViewedBoardIds = createShallowSelector(getOnlineUsers, getCurrentlyViewedBoardIds);

/** Reads the clock only when the users change: time passing alone makes nobody idle here. */
export const getIdleOnlineUserIds = createShallowSelector(getOnlineUsers, getCurrentUserId, (users, currentUserId) => {
  const threshold = getCurrentTime() - USER_IDLE_TIME;
  return [...users.filter((user, id) => id !== currentUserId && (user.get('timestamp') ?? 0) < threshold).keys()];
});
