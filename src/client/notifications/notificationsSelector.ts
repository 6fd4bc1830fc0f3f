import type { Notification } from '#common/notifications/notificationModel.ts';
import { asObject } from '#common/utils/immutableHelper.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { RootState } from '../store/storeTypes.ts';
import { AsyncResourceType } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from '../utils/services/http/asyncResource/asyncResourceSelector.ts';

export const getNotificationsSelector = (state: RootState) => state.get('notifications').get('data');

/** The loaded notifications as plain records, oldest first. */
export const getNotifications = createShallowSelector(getNotificationsSelector, (data) =>
  [...data.values()]
    .filter((stored) => stored.has('type'))
    .map((stored) => asObject<Notification>(stored))
    .sort((a, b) => a.timestamp - b.timestamp),
);

export const getHasMoreNotificationsSelector = (state: RootState) => state.get('notifications').get('hasMore');

export const getNotificationsFetchState = (state: RootState) =>
  getAsyncResourceEntityState(state, AsyncResourceType.notifications);
