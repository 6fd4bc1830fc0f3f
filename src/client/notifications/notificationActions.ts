import { debounce } from 'es-toolkit';
import type { NotificationsResponse } from '#common/api/notificationsApi.ts';
import type { addOrUpdateNotifications, removeNotifications } from '#common/notifications/notificationActions.ts';
import {
  NOTIFICATIONS_ADD_OR_UPDATE,
  NOTIFICATIONS_MARK_ALL_SEEN,
  NOTIFICATIONS_MARK_ELEMENTS_SEEN,
  NOTIFICATIONS_MARK_OBSERVED,
  NOTIFICATIONS_MARK_SEEN,
} from '#common/notifications/notificationConstants.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { AppDispatch, AppThunk } from '../store/storeTypes.ts';
import type { RESOURCES_FETCHED } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getNotificationsSelector } from './notificationsSelector.ts';

const VIEW_COLLECTION_TIME = 500;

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
      const isUnseen = (notificationId: string, kind: string, id: string) =>
        !data.getIn([notificationId, 'details', kind, id, 'seen']);
      const newViews = views.filter((view) => isUnseen(view.notificationId, 'elementChanges', view.elementId));
      const newCommentViews = commentViews.filter((view) =>
        isUnseen(view.notificationId, 'commentChanges', view.commentId),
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
  | { type: typeof RESOURCES_FETCHED; resource: string; data?: Partial<NotificationsResponse> };
