import { chunk } from 'es-toolkit';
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
import type { AppThunk } from '../store/storeTypes.ts';
import { asyncResource } from '../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '../utils/services/http/http.ts';
import { loadUsers, userActivityError, userActivityLoad } from './userActions.ts';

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

/** Without ids, the activity of all contacts. */
export const fetchUsersActivity =
  (userIds?: readonly string[]): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const isSameSession = watchSession();
    const params: UsersActivityQuery = { ids: userIds?.join(',') };
    try {
      const { data } = await http<UsersActivityResponse>({ url: USERS_ACTIVITY_ROUTE, params });
      if (isSameSession()) dispatch(userActivityLoad(data.users, data.disconnectedUserIds));
    } catch (error) {
      dispatch(userActivityError(userIds, error));
      throw error;
    }
  };
