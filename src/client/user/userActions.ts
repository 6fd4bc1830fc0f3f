import type { UsersActivityResponse, UsersById } from '#common/api/usersApi.ts';
import type { UserRecord } from '#common/users/userModel.ts';
import { extractErrorDetailsForAction } from '../utils/errorUtil.ts';
import {
  TRACK_USERS,
  USER_ACTIVITY_CLEAR,
  USER_ACTIVITY_ERROR,
  USER_ACTIVITY_LOAD,
  USERS_LOAD,
} from './userConstants.ts';

export const trackUsers = (userIds: readonly string[]) => ({ type: TRACK_USERS, userIds }) as const;

export const loadUsers = (users: UsersById) => ({ type: USERS_LOAD, users }) as const;

export const loadUser = (user: UserRecord) => loadUsers({ [user._id]: user });

export const userActivityLoad = (users: UsersActivityResponse['users'], disconnectedUserIds: readonly string[] = []) =>
  ({ type: USER_ACTIVITY_LOAD, users, disconnectedUserIds }) as const;

export const userActivityError = (userIds: readonly string[] | undefined, error: unknown) =>
  ({ type: USER_ACTIVITY_ERROR, userIds, error: extractErrorDetailsForAction(error) }) as const;

export const userActivityClear = (userId: string) => ({ type: USER_ACTIVITY_CLEAR, userId }) as const;

export type UsersAction = ReturnType<typeof trackUsers | typeof loadUsers | typeof userActivityLoad>;
