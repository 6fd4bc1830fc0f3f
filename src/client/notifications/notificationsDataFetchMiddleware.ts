import { isAction } from '#common/actionUtils.ts';
import type { removeNotifications } from '#common/notifications/notificationActions.ts';
import { NOTIFICATIONS_REMOVE } from '#common/notifications/notificationConstants.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { getUsers } from '../user/usersSelector.ts';
import { isNotificationsArrival } from './notificationActions.ts';
import { fetchReferencedNotificationsData, getNamedUserIds } from './notificationDataFetchActions.ts';

type RemoveAction = ReturnType<typeof removeNotifications>;

/**
 * Loads whom and what a notification names. It waits for people who are not known yet, or it would say "Someone", and
 * what follows it waits too: a notification may change or go in the meantime.
 */
export const notificationsDataFetchMiddleware: AppMiddleware = ({ dispatch, getState }) => {
  let lastTurn: Promise<void> | undefined;

  return (next) => (action) => {
    const isArrival = isNotificationsArrival(action);
    if (!isArrival && !isAction<RemoveAction>(action, NOTIFICATIONS_REMOVE)) return next(action);

    const users = getUsers(getState());
    const isComplete = !isArrival || getNamedUserIds(action.notifications).every((id) => users.has(id));
    const loaded = isArrival && dispatch(fetchReferencedNotificationsData(action));
    if (isComplete && !lastTurn) return next(action);

    const { userId } = action;
    const turn = Promise.allSettled([lastTurn, loaded]).then(() => {
      if (lastTurn === turn) lastTurn = undefined;
      if (getCurrentUserId(getState()) === userId) next(action);
    });
    lastTurn = turn;
    return action;
  };
};
