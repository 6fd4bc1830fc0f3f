import { debounce } from 'es-toolkit';
import type { NotificationsResponse } from '#common/api/notificationsApi.ts';
import { type addOrUpdateNotifications, removeNotifications } from '#common/notifications/notificationActions.ts';
import {
  NOTIFICATIONS_ADD_OR_UPDATE,
  NOTIFICATIONS_MARK_ALL_SEEN,
  NOTIFICATIONS_MARK_ELEMENTS_SEEN,
  NOTIFICATIONS_MARK_OBSERVED,
  NOTIFICATIONS_MARK_SEEN,
} from '#common/notifications/notificationConstants.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import {
  isNotificationCommentSeen,
  isNotificationElementSeen,
} from '#common/notifications/notificationPropertyUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { AppDispatch, AppThunk } from '../store/storeTypes.ts';
import { asyncResource } from '../utils/services/http/asyncResource/asyncResource.ts';
import {
  AsyncResourceType,
  type RESOURCES_FETCHED,
} from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { fetchReferencedNotificationsData } from './notificationDataFetchActions.ts';
import { getNotifications, getNotificationsSelector, getOldestNotificationTime } from './notificationsSelector.ts';
import { fetchNotifications as requestNotifications } from './notificationsService.ts';

const VIEW_COLLECTION_TIME = 500;

export type Period = { after?: number; before?: number };

/** Held notifications that the page should have named: they were taken back while the window was away. */
function getWithdrawn(held: Notification[], { after = 0, before = Infinity }: Period, page: NotificationsResponse) {
  const ids = new Set(page.notifications.map(({ _id }) => _id));
  const start = page.hasMore ? (page.notifications.at(-1)?.timestamp ?? before) : after;
  return held.filter(({ _id, timestamp }) => timestamp > start && timestamp < before && !ids.has(_id));
}

/** Fetches the newest page for `after` 0; with ids, only these. They show once the people they name are known. */
export const fetchNotifications =
  ({ notificationIds: ids, ...period }: Period & { notificationIds?: string[] }): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    const held = getNotifications(getState());
    async function fetchPage() {
      const page = await requestNotifications({ ...period, ids: ids?.join() });
      const withdrawn = ids ? [] : getWithdrawn(held, period, page);
      const notificationIds = withdrawn.map(({ _id }) => _id);
      if (withdrawn[0]) dispatch(removeNotifications({ userId: withdrawn[0].userId, notificationIds, sync: false }));
      await dispatch(fetchReferencedNotificationsData(page));
      // A fetch by ids says nothing of whether the list goes on.
      return ids ? { notifications: page.notifications } : { ...period, ...page };
    }
    return dispatch(asyncResource(AsyncResourceType.notifications, null, true)(fetchPage));
  };

export const fetchOlderNotifications = (): AppThunk<Promise<void>> => (dispatch, getState) =>
  dispatch(fetchNotifications({ before: getOldestNotificationTime(getState()) ?? getCurrentTime() }));

export const fetchMissingNotifications =
  ({ notificationIds = [] }: { notificationIds?: string[] }): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const heldIds = new Set(getNotifications(getState()).map(({ _id }) => _id));
    const missingIds = notificationIds.filter((id) => !heldIds.has(id));
    if (missingIds.length > 0) await dispatch(fetchNotifications({ notificationIds: missingIds }));
  };

type Views = {
  views: { notificationId: string; elementId: string }[];
  commentViews: { notificationId: string; commentId: string }[];
};

export const markNotificationsAsSeen = (notificationIds: string[]) =>
  ({ type: NOTIFICATIONS_MARK_SEEN, notificationIds, viewedTimestamp: getCurrentTime(), sync: true }) as const;

export const markAllNotificationsAsSeen = (userId: string) =>
  ({ type: NOTIFICATIONS_MARK_ALL_SEEN, userId, viewedTimestamp: getCurrentTime(), sync: true }) as const;

export const markNotificationsAsObserved = (notificationIds: string[]) =>
  ({ type: NOTIFICATIONS_MARK_OBSERVED, notificationIds, observedTimestamp: getCurrentTime(), sync: true }) as const;

export const isNotificationsArrival = (action: {
  type: string;
}): action is ReturnType<typeof addOrUpdateNotifications> => action.type === NOTIFICATIONS_ADD_OR_UPDATE;

const markViews = (views: Views) =>
  ({ type: NOTIFICATIONS_MARK_ELEMENTS_SEEN, ...views, timestamp: getCurrentTime(), sync: true }) as const;

/** Scrolling past many changes makes one action. */
export function createDebouncedMarkNotificationElementsAsSeen() {
  let pending: Views = { views: [], commentViews: [] };

  const flush = debounce((dispatch: AppDispatch) => {
    const action = markViews(pending);
    pending = { views: [], commentViews: [] };
    dispatch(action);
  }, VIEW_COLLECTION_TIME);

  return ({ views = [], commentViews = [] }: Partial<Views>): AppThunk =>
    (dispatch, getState) => {
      const data = getNotificationsSelector(getState());
      const newViews = views.filter(
        (view) => !isNotificationElementSeen(data.get(view.notificationId), view.elementId),
      );
      const newCommentViews = commentViews.filter(
        (view) => !isNotificationCommentSeen(data.get(view.notificationId), view.commentId),
      );

      pending.views.push(...newViews);
      pending.commentViews.push(...newCommentViews);
      if (newViews.length + newCommentViews.length > 0) flush(dispatch);
    };
}

export const markNotificationElementsAsSeen = createDebouncedMarkNotificationElementsAsSeen();

export type MarkElementsSeenAction = ReturnType<typeof markViews>;

export type NotificationsAction =
  | ReturnType<typeof markNotificationsAsSeen | typeof markNotificationsAsObserved>
  | MarkElementsSeenAction
  | ReturnType<typeof markAllNotificationsAsSeen | typeof addOrUpdateNotifications | typeof removeNotifications>
  | { type: typeof RESOURCES_FETCHED; resource: string; data?: Partial<NotificationsResponse> & Period };
