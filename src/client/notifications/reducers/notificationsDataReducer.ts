import { Map as ImMap } from 'immutable';
import {
  NOTIFICATIONS_ADD_OR_UPDATE,
  NOTIFICATIONS_MARK_ALL_SEEN,
  NOTIFICATIONS_MARK_ELEMENTS_SEEN,
  NOTIFICATIONS_MARK_OBSERVED,
  NOTIFICATIONS_MARK_SEEN,
  NOTIFICATIONS_REMOVE,
} from '#common/notifications/notificationConstants.ts';
import {
  AsyncResourceType,
  RESOURCES_FETCHED,
} from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import type { MarkElementsSeenAction, NotificationsAction } from '../notificationActions.ts';
import { mergeNotificationsData, type NotificationsData } from './mergeNotificationsData.ts';

const handleMarkElementsAsSeen = (
  state: NotificationsData,
  { views, commentViews, timestamp }: MarkElementsSeenAction,
) =>
  state.withMutations((data) => {
    for (const { notificationId, elementId } of views)
      data.setIn([notificationId, 'details', 'elementChanges', elementId, 'seen'], timestamp);
    for (const { notificationId, commentId } of commentViews)
      data.setIn([notificationId, 'details', 'commentChanges', commentId, 'seen'], timestamp);
  });

/** A notification that is marked already keeps its first time. */
const markOnce = (
  state: NotificationsData,
  ids: string[],
  key: 'viewedTimestamp' | 'observedTimestamp',
  time: number,
) =>
  state.withMutations((data) => {
    for (const id of ids) if (data.has(id) && !data.getIn([id, key])) data.setIn([id, key], time);
  });

export function notificationsDataReducer(
  state: NotificationsData = ImMap(),
  action: NotificationsAction,
): NotificationsData {
  switch (action.type) {
    case RESOURCES_FETCHED:
      if (action.resource !== AsyncResourceType.notifications) return state;
      return mergeNotificationsData(state, action.data ?? {});
    case NOTIFICATIONS_ADD_OR_UPDATE:
      return mergeNotificationsData(state, action);
    case NOTIFICATIONS_REMOVE:
      return state.deleteAll(action.notificationIds);
    case NOTIFICATIONS_MARK_ELEMENTS_SEEN:
      return handleMarkElementsAsSeen(state, action);
    case NOTIFICATIONS_MARK_SEEN:
      return markOnce(state, action.notificationIds, 'viewedTimestamp', action.viewedTimestamp);
    case NOTIFICATIONS_MARK_OBSERVED:
      return markOnce(state, action.notificationIds, 'observedTimestamp', action.observedTimestamp);
    case NOTIFICATIONS_MARK_ALL_SEEN:
      return markOnce(state, [...state.keys()], 'viewedTimestamp', action.viewedTimestamp);
    default:
      return state;
  }
}
