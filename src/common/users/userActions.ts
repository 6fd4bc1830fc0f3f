import { getCurrentTime } from '../utils/timeUtil.ts';
import {
  USER_ACTIVITY_HEARTBEAT,
  USER_CONNECT,
  USER_DISCONNECT,
  USER_ENABLE_EXPERIMENT,
  USER_MARK_AS_DISCONNECTED,
  USER_NOTIFICATIONS_CHECKED,
  USER_QUICK_NOTES_CHECKED,
  USER_SET,
  USER_UPDATE,
} from './userConstants.ts';
import type { UserChanges, UserRecord } from './userModel.ts';
import type { UserNavigateAction } from './userNavigationActions.ts';

export type UserUpdate = {
  userId: string;
  /** The changed fields. Send a `name` whole: it replaces the stored one, while `settings` merge key by key. */
  changes: UserChanges;
  /** Whether only the user's own devices hear of the change. */
  personal?: boolean;
  sync?: boolean;
};

export const updateUser = ({ userId, changes, personal = false, sync = true }: UserUpdate) =>
  ({ type: USER_UPDATE, userId, changes, personal, sync }) as const;

/** Replaces the current user, so `user` must be that user's own record. */
export const refreshUser = ({ userId, user }: { userId: string; user: UserRecord }) =>
  ({ type: USER_SET, userId, user }) as const;

export const userEnableExperiment = ({ userId, experimentName }: { userId: string; experimentName: string }) =>
  ({ type: USER_ENABLE_EXPERIMENT, userId, experimentName }) as const;

export const userNotificationsChecked = (userId: string, timestamp: number) =>
  ({ type: USER_NOTIFICATIONS_CHECKED, userId, timestamp, sync: true }) as const;

export const userQuickNotesChecked = (userId: string, timestamp: number) =>
  ({ type: USER_QUICK_NOTES_CHECKED, userId, timestamp, sync: true }) as const;

export const userConnect = (userId: string) => ({ type: USER_CONNECT, userId, timestamp: getCurrentTime() }) as const;

export const userDisconnect = (userId: string) =>
  ({ type: USER_DISCONNECT, userId, timestamp: getCurrentTime() }) as const;

export const userMarkAsDisconnected = (userId: string) =>
  ({ type: USER_MARK_AS_DISCONNECTED, userId, timestamp: getCurrentTime() }) as const;

export const userActivityHeartbeat = ({ userId }: { userId: string }) =>
  ({ type: USER_ACTIVITY_HEARTBEAT, userId, timestamp: getCurrentTime(), sync: true }) as const;

export type UserAction =
  | UserNavigateAction
  | ReturnType<
      | typeof updateUser
      | typeof refreshUser
      | typeof userEnableExperiment
      | typeof userNotificationsChecked
      | typeof userQuickNotesChecked
      | typeof userConnect
      | typeof userDisconnect
      | typeof userActivityHeartbeat
    >;
