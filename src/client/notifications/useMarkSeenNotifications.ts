import { useEffect } from 'react';
import { isShareNotification, type Notification } from '#common/notifications/notificationModel.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { markNotificationsAsSeen } from './notificationActions.ts';
import { getNotifications } from './notificationsSelector.ts';

/** Whoever is on a board knows that it was shared with them. Anything else is seen with all that it names. */
const isNowSeen = (notification: Notification) =>
  isShareNotification(notification) ||
  Object.values({ ...notification.details?.elementChanges, ...notification.details?.commentChanges }).every(
    ({ seen }) => seen,
  );

const getNowSeenIds = createShallowSelector(getNotifications, getCurrentBoardId, (notifications, boardId) =>
  notifications
    .filter(({ elementId, viewedTimestamp }) => elementId === boardId && !viewedTimestamp)
    .filter(isNowSeen)
    .map(({ _id }) => _id),
);

export function useMarkSeenNotifications() {
  const dispatch = useAppDispatch();
  const notificationIds = useAppSelector(getNowSeenIds);

  useEffect(() => {
    if (notificationIds.length > 0) dispatch(markNotificationsAsSeen(notificationIds));
  }, [dispatch, notificationIds]);
}
