import { Map as ImMap } from 'immutable';
import {
  BOARD_NOTIFICATION_PREFERENCES_LOAD,
  BOARD_NOTIFICATION_PREFERENCES_SET,
} from '#common/notifications/notificationConstants.ts';
import type { BoardPreferencesAction } from './boardNotificationPreferencesActions.ts';

type PreferencesState = ImMap<string, ImMap<string, boolean>>;

export function boardNotificationPreferencesReducer(
  state: PreferencesState = ImMap(),
  action: BoardPreferencesAction,
): PreferencesState {
  switch (action.type) {
    case BOARD_NOTIFICATION_PREFERENCES_LOAD:
      return (action.boardNotificationPreferences ?? []).reduce(
        (all, { boardId, preferences }) =>
          all.update(boardId, ImMap(), (held) => held.merge(Object.entries(preferences))),
        state,
      );
    case BOARD_NOTIFICATION_PREFERENCES_SET:
      return state.set(action.boardId, ImMap(Object.entries(action.preferences)));
    default:
      return state;
  }
}
