import {
  ADMIN_USERS_ROUTE,
  type AdminUser,
  type FeatureChoice,
  type SharedBoard,
  type UserActivityEntry,
} from '#common/api/adminApi.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { http } from '../../utils/services/http/http.ts';

export const getUserRoute = (userId: string) => `${ADMIN_USERS_ROUTE}/${encodeURIComponent(userId)}`;

export const searchUsers = async (query: string) =>
  (await http<{ users: AdminUser[] }>({ url: ADMIN_USERS_ROUTE, params: { query } })).data.users;

export const fetchAdminUser = async (userId: string) =>
  (await http<{ user: AdminUser }>({ url: getUserRoute(userId) })).data.user;

export const lockAccount = (userId: string, lockReason = '') =>
  http({ method: 'PUT', url: `${getUserRoute(userId)}/lock`, data: { referrerId: userId, lockReason } });

export const unlockAccount = (userId: string) => http({ method: 'DELETE', url: `${getUserRoute(userId)}/lock` });

/** Boards that others can edit become theirs. */
export const handOverBoards = (userId: string) => http({ method: 'PUT', url: `${getUserRoute(userId)}/hand-over` });

export const updateEmail = (userId: string, email = '') =>
  http({ method: 'PUT', url: `${getUserRoute(userId)}/email`, data: { email } });

export const updateFeature = (userId: string, experimentId: string, status: FeatureChoice) =>
  http({ method: 'PUT', url: `${getUserRoute(userId)}/feature/${experimentId}`, data: { status } });

export async function fetchActivity({ length: offset }: UserActivityEntry[], userId: string) {
  const url = `${getUserRoute(userId)}/activity`;
  return (await http<UserActivityEntry[]>({ url, params: { offset }, timeout: MINUTE })).data;
}

export const fetchSharedBoards = async (userId: string) =>
  (await http<{ sharedBoards: SharedBoard[] }>({ url: `${getUserRoute(userId)}/shared-boards` })).data.sharedBoards;

export const removeFromBoard = (userId: string, boardId: string) =>
  http({ method: 'DELETE', url: `${getUserRoute(userId)}/shared-boards/${boardId}` });
