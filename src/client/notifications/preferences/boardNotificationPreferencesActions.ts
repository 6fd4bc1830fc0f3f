import { union } from 'es-toolkit';
import type { BoardPreferencesEntry } from '#common/notifications/boardNotificationPreferenceUtils.ts';
import {
  BOARD_NOTIFICATION_PREFERENCES_LOAD,
  BOARD_NOTIFICATION_PREFERENCES_SET,
} from '#common/notifications/notificationConstants.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getAllBoardNotificationPreferences } from './boardNotificationPreferencesSelector.ts';

export const setBoardNotificationPreferences = (fields: BoardPreferencesEntry & { userId: string }) =>
  ({ type: BOARD_NOTIFICATION_PREFERENCES_SET, ...fields, sync: true }) as const;

type BoardChoice = { userId: string; boardId: string };

export const unsubscribeFromBoardNotification = (choice: BoardChoice) =>
  setBoardNotificationPreferences({ ...choice, preferences: { subscribed: false } });

export const subscribeToBoardNotification = (choice: BoardChoice) =>
  setBoardNotificationPreferences({ ...choice, preferences: { subscribed: true } });

/** Unsubscribes from the first board, and from those of the others that would not follow a choice above them. */
export const unsubscribeFromMultipleBoards =
  ({ userId, boardIds }: { userId: string; boardIds: readonly string[] }): AppThunk =>
  (dispatch, getState) => {
    const preferences = getAllBoardNotificationPreferences(getState());
    const subscribedIds = boardIds.filter((id) => preferences.get(id)?.get('subscribed'));
    for (const boardId of union(subscribedIds, boardIds.slice(0, 1)))
      dispatch(unsubscribeFromBoardNotification({ userId, boardId }));
  };

export const loadBoardNotificationPreferences = (fields: { boardNotificationPreferences?: BoardPreferencesEntry[] }) =>
  ({ type: BOARD_NOTIFICATION_PREFERENCES_LOAD, ...fields }) as const;

export type BoardPreferencesAction = ReturnType<
  typeof setBoardNotificationPreferences | typeof loadBoardNotificationPreferences
>;
