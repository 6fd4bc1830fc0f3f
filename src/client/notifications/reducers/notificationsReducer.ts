import { combineSlices } from '../../store/combineSlices.ts';
import { boardNotificationPreferencesReducer } from '../preferences/boardNotificationPreferencesReducer.ts';
import { notificationsDataReducer } from './notificationsDataReducer.ts';
import { notificationsHasMoreReducer } from './notificationsHasMoreReducer.ts';

export const notificationsReducer = combineSlices({
  data: notificationsDataReducer,
  hasMore: notificationsHasMoreReducer,
  boardNotificationPreferences: boardNotificationPreferencesReducer,
});
