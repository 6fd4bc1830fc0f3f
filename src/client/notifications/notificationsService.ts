import { NOTIFICATIONS_ROUTE, type NotificationsResponse } from '#common/api/notificationsApi.ts';
import { removeNotifications } from '#common/notifications/notificationActions.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { asyncResource } from '../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '../utils/services/http/http.ts';
import { getNotifications } from './notificationsSelector.ts';

const TIMEOUT = 15 * SECOND;

type Period = { after?: number; before?: number };

/** Held notifications that the page should have named: they were taken back while the window was away. */
function getWithdrawn(held: Notification[], { after = 0, before = Infinity }: Period, page: NotificationsResponse) {
  const ids = new Set(page.notifications.map(({ _id }) => _id));
  const start = page.hasMore ? (page.notifications.at(-1)?.timestamp ?? before) : after;
  return held.filter(({ _id, timestamp }) => timestamp > start && timestamp < before && !ids.has(_id));
}

/** With `after` 0, the newest page. */
export const fetchNotifications =
  (params: Period): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    const held = getNotifications(getState());
    async function fetchPage() {
      const response = await http<NotificationsResponse>({ url: NOTIFICATIONS_ROUTE, params, timeout: TIMEOUT });
      const withdrawn = getWithdrawn(held, params, response.data);
      const notificationIds = withdrawn.map(({ _id }) => _id);
      if (withdrawn[0]) dispatch(removeNotifications({ userId: withdrawn[0].userId, notificationIds, sync: false }));
      return response;
    }
    return dispatch(asyncResource(AsyncResourceType.notifications, null, true)(fetchPage));
  };
