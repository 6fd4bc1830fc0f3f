import { partition } from 'es-toolkit';
import { type NotificationBatch, removeNotifications } from '#common/notifications/notificationActions.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import type { AppMiddleware, AppMiddlewareApi } from '../store/storeTypes.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { getIsPageVisible } from '../utils/dom/domUtil.ts';
import { isNotificationsArrival } from './notificationActions.ts';
import { getNotificationsSelector } from './notificationsSelector.ts';

const FILTERABLE_NOTIFICATION_TYPES = new Set<NotificationType>([
  NotificationType.COMMENT,
  NotificationType.BOARD_VIEW,
  NotificationType.BOARD_UPDATE,
  NotificationType.BOARD_TASKS_UPDATE,
]);

/** What happens before the user's eyes is no news: it is dropped, on the service too. */
function removeCurrentlyViewedNotifications({ dispatch, getState }: AppMiddlewareApi, batch: NotificationBatch) {
  const state = getState();
  const userId = getCurrentUserId(state);
  const [witnessed, notifications] = partition(
    Object.values(batch).filter((notification) => notification.userId === userId),
    ({ _id, type, elementId }) =>
      elementId === getCurrentBoardId(state) &&
      FILTERABLE_NOTIFICATION_TYPES.has(type) &&
      !getNotificationsSelector(state).has(_id),
  );

  if (witnessed.length > 0) dispatch(removeNotifications({ userId, notificationIds: witnessed.map(({ _id }) => _id) }));
  return notifications;
}

export const notificationsFilteringMiddleware: AppMiddleware = (store) => (next) => (action) => {
  if (!isNotificationsArrival(action) || !getIsPageVisible()) return next(action);
  const filtered = { ...action, notifications: removeCurrentlyViewedNotifications(store, action.notifications) };
  return next(filtered);
};
