import type { BoardPreferencesEntry } from '../notifications/boardNotificationPreferenceUtils.ts';
import type { UserNavigation, UserPresence, UserRecord } from '../users/userModel.ts';
import type { ServedElement } from './elementsApi.ts';

export const USERS_ROUTE = 'users';
export const USERS_ACTIVITY_ROUTE = 'users/activity';
export const CURRENT_USER_ROUTE = 'users/me';
export const APP_INIT_ROUTE = 'users/me/app-init';
export const GOOGLE_CONTACTS_ROUTE = 'users/me/google/contacts';
export const HISTORY_ROUTE = 'users/me/history';

export const DEFAULT_HISTORY_LIMIT = 20;

export type UsersById = Record<string, UserRecord>;

export type CurrentUserResponse = {
  user: UserRecord & { clientId: string; clientTick: number };
  boardNotificationPreferences: BoardPreferencesEntry[];
};

export type AppInitQuery = { timezoneOffset: number };

export type AppInitResponse = {
  /** The start-up steps that this answer completes. A key counts whatever its value. */
  initialised: Record<string, true>;
  /** Every board and alias that the user can reach. */
  elements: Record<string, ServedElement>;
  /** The user's contacts. */
  users: UsersById;
};

/** `ids` is comma-joined. Unknown ids are left out of the answer. */
export type UsersQuery = { ids: string };
export type UsersResponse = { users: UsersById };

/** Without `ids`: all contacts. With `boardId`: also whoever else has that board open. */
export type UsersActivityQuery = { ids?: string; boardId?: string; tokens?: string };
export type UsersActivityResponse = {
  users: Record<string, UserPresence & { _id: string }>;
  disconnectedUserIds: string[];
};

export type HistoryQuery = { limit?: number };

/** The newest view comes first; `elements` holds the boards. */
export type HistoryResponse = { history: UserNavigation[]; elements: Record<string, ServedElement> };
