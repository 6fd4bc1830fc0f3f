import type { AppMiddleware } from '../store/storeTypes.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { getUsers } from '../user/usersSelector.ts';
import { isNotificationsArrival } from './notificationActions.ts';
import { fetchReferencedNotificationsData, getNamedUserIds } from './notificationDataFetchActions.ts';

/** Loads whom and what a notification names. It waits for people who are not known yet, or it would say "Someone". */
export const notificationsDataFetchMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    if (!isNotificationsArrival(action)) return next(action);

    const users = getUsers(getState());
    const isComplete = getNamedUserIds(action.notifications).every((id) => users.has(id));
    const loaded = dispatch(fetchReferencedNotificationsData(action));
    if (isComplete) return next(action);

    const { userId } = action;
    void loaded.then(() => getCurrentUserId(getState()) === userId && next(action));
    return action;
  };
