import type { Notification } from '#common/notifications/notificationModel.ts';
import { getNotificationType } from '#common/notifications/notificationPropertyUtils.ts';
import { toPlainValue } from '#common/utils/immutableHelper.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../store/storeTypes.ts';
import { AsyncResourceType } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from '../utils/services/http/asyncResource/asyncResourceSelector.ts';
import {
  isAsyncEntityError,
  isAsyncEntityFetched,
  isAsyncEntityFetching,
} from '../utils/services/http/asyncResource/asyncResourceUtils.ts';

const getFetchState = (state: RootState) => getAsyncResourceEntityState(state, AsyncResourceType.notifications);

export const isFetchingNotificationsSelector = (state: RootState) => isAsyncEntityFetching(getFetchState(state));
export const isFetchedNotificationsSelector = (state: RootState) => isAsyncEntityFetched(getFetchState(state));
export const hasNotificationsFetchErrorSelector = (state: RootState) => isAsyncEntityError(getFetchState(state));

export const getNotificationsFetchError = (state: RootState) => getFetchState(state)?.error;
export const getNotificationsFetchedTimestamp = (state: RootState) => getFetchState(state)?.fetchedTime;

/** The notifications as the store holds them, with the stubs of those that are not loaded. */
export const getNotificationsSelector = (state: RootState) => state.get('notifications').get('data');

export const getHasMoreNotificationsSelector = (state: RootState) => state.get('notifications').get('hasMore');

export const orderNotificationsByDescendingTimestamp = (a: Notification, b: Notification) => b.timestamp - a.timestamp;

/** The loaded notifications as plain records, oldest first. */
export const getNotifications = createShallowSelector(getNotificationsSelector, (data) =>
  [...data.values()]
    .filter((stored) => getNotificationType(stored))
    .map((stored) => toPlainValue(stored) as Notification)
    .sort((a, b) => a.timestamp - b.timestamp),
);

/** Nothing while none is loaded. */
export const getOldestNotificationTime = (state: RootState) => getNotifications(state)[0]?.timestamp;
