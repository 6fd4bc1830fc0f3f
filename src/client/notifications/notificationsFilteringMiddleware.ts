import { partition } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import type { NotificationsResponse } from '#common/api/notificationsApi.ts';
import { type NotificationBatch, removeNotifications } from '#common/notifications/notificationActions.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { getNotificationKind } from '#common/notifications/notificationKinds.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import type { AppMiddleware, AppMiddlewareApi } from '../store/storeTypes.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { getIsPageVisible } from '../utils/dom/domUtil.ts';
import type { ResourcesFetchedAction } from '../utils/services/http/asyncResource/asyncResourceActions.ts';
import { AsyncResourceType, RESOURCES_FETCHED } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { isNotificationsArrival, type Period } from './notificationActions.ts';
import { getNotificationsSelector } from './notificationsSelector.ts';

const FILTERABLE_NOTIFICATION_TYPES = Object.values(NotificationType).filter(
  (type) => getNotificationKind({ type })?.isFiltered,
);

/** What happens before the user's eyes is no news: it is dropped, on the service too. */
function removeCurrentlyViewedNotifications({ dispatch, getState }: AppMiddlewareApi, batch: NotificationBatch) {
  const state = getState();
  const userId = getCurrentUserId(state);
  const [witnessed, notifications] = partition(
    Object.values(batch).filter((notification) => notification.userId === userId),
    ({ _id, type, elementId }) =>
      elementId === getCurrentBoardId(state) &&
      FILTERABLE_NOTIFICATION_TYPES.includes(type) &&
      !getNotificationsSelector(state).has(_id),
  );

  if (witnessed.length > 0) dispatch(removeNotifications({ userId, notificationIds: witnessed.map(({ _id }) => _id) }));
  return notifications;
}

type NewsFetchedAction = ResourcesFetchedAction & { data: Period & NotificationsResponse };

/** The first page of a start has no `after`. */
const isNewsFetched = (action: AppAction): action is NewsFetchedAction =>
  isAction<ResourcesFetchedAction>(action, RESOURCES_FETCHED) &&
  action.resource === AsyncResourceType.notifications &&
  Boolean(prop('after', action.data));

export const notificationsFilteringMiddleware: AppMiddleware = (store) => (next) => (action) => {
  const isArrival = isNotificationsArrival(action);
  if ((!isArrival && !isNewsFetched(action)) || !getIsPageVisible()) return next(action);

  const source = isArrival ? action : action.data;
  const notifications = removeCurrentlyViewedNotifications(store, source.notifications);
  const filtered = isArrival ? { ...action, notifications } : { ...action, data: { ...action.data, notifications } };
  return next(filtered);
};
