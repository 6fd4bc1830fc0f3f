import type { BoardPreferencesEntry } from '#common/notifications/boardNotificationPreferenceUtils.ts';
import {
  BOARD_NOTIFICATION_PREFERENCES_LOAD,
  BOARD_NOTIFICATION_PREFERENCES_SET,
} from '#common/notifications/notificationConstants.ts';

export const setBoardNotificationPreferences = (fields: BoardPreferencesEntry & { userId: string }) =>
  ({ type: BOARD_NOTIFICATION_PREFERENCES_SET, ...fields, sync: true }) as const;

export const loadBoardNotificationPreferences = (fields: { boardNotificationPreferences?: BoardPreferencesEntry[] }) =>
  ({ type: BOARD_NOTIFICATION_PREFERENCES_LOAD, ...fields }) as const;

export type BoardPreferencesAction = ReturnType<
  typeof setBoardNotificationPreferences | typeof loadBoardNotificationPreferences
>;
