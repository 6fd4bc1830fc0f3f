import { chunk } from 'es-toolkit';
import { List } from 'immutable';
import { MAX_IDS_PER_REQUEST } from '#common/api/elementsApi.ts';
import {
  USERS_ACTIVITY_ROUTE,
  USERS_ROUTE,
  type UsersActivityQuery,
  type UsersActivityResponse,
  type UsersQuery,
  type UsersResponse,
} from '#common/api/usersApi.ts';
import { watchSession } from '../auth/authService.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { remoteUserIdsCurrentlyViewingSelector } from '../remoteActivity/liveCollaboration/liveCollaborationSelector.ts';
import type { AppThunk, GetState, RootState } from '../store/storeTypes.ts';
import { getClosestPermissionId, getPermissionToken } from '../utils/permissions/permissionsSelector.ts';
import { asyncResource } from '../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '../utils/services/http/http.ts';
import { loadUsers, userActivityError, userActivityLoad } from './userActions.ts';
import { getUsers } from './usersSelector.ts';

async function fetchUsers(ids: string[]) {
  const params: UsersQuery = { ids: ids.join(',') };
  return (await http<UsersResponse>({ url: USERS_ROUTE, params })).data.users;
}

/** Never rejects: a failure stands in each user's fetch state, from which `useUserRefetch` tries again. */
export const fetchUsersById =
  (userIds: readonly string[]): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const requests = chunk([...new Set(userIds)], MAX_IDS_PER_REQUEST).map((ids) =>
      asyncResource(
        AsyncResourceType.users,
        ids,
      )(async (dueIds, isAbandoned) => {
        const users = await fetchUsers(dueIds);
        if (!isAbandoned()) dispatch(loadUsers(users));
      }),
    );
    await Promise.allSettled(requests.map((request) => dispatch(request)));
  };

const MAX_ACTIVITY_ATTEMPTS = 3;

const getHeardActivity = (state: RootState) =>
  List([
    state.get('remoteActivity'),
    getUsers(state).map((user) => [user.get('onlineStatus'), user.get('currentBoardId'), user.get('timestamp')].join()),
  ]);

/** An answer may be older than what the socket has brought meanwhile, and would undo that: it is asked for anew. */
async function requestActivity(params: UsersActivityQuery, getState: GetState) {
  for (let attempt = 1; ; attempt++) {
    const heard = getHeardActivity(getState());
    const { data } = await http<UsersActivityResponse>({ url: USERS_ACTIVITY_ROUTE, params });
    if (attempt === MAX_ACTIVITY_ATTEMPTS || heard.equals(getHeardActivity(getState()))) return data;
  }
}

/** Without ids, the activity of all contacts and of everybody on the current board. */
export const fetchUsersActivity =
  (userIds?: readonly string[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isSameSession = watchSession();
    const boardId = (!userIds && getCurrentBoardId(getState())) || undefined;
    const viewerIds = boardId ? remoteUserIdsCurrentlyViewingSelector(getState()) : [];
    // The service may not have heard yet of the link by which this user has come to the board.
    const permissionId = getClosestPermissionId(getState(), { elementId: boardId });
    const tokens = getPermissionToken(getState(), { permissionId });
    try {
      const params = { ids: userIds?.join(','), boardId, tokens };
      const { users, disconnectedUserIds } = await requestActivity(params, getState);
      // Of somebody who is no contact and has left the board, the answer says nothing.
      const goneIds = viewerIds.filter((id) => !users[id]);
      if (isSameSession()) dispatch(userActivityLoad(users, [...disconnectedUserIds, ...goneIds]));
    } catch (error) {
      dispatch(userActivityError(userIds, error));
      throw error;
    }
  };
