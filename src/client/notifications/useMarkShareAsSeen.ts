import { useEffect } from 'react';
import { isShareNotification } from '#common/notifications/notificationModel.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { markNotificationsAsSeen } from './notificationActions.ts';
import { getNotifications } from './notificationsSelector.ts';

const getUnseenShareIds = createShallowSelector(getNotifications, getCurrentBoardId, (notifications, boardId) =>
  notifications
    .filter((notification) => isShareNotification(notification))
    .filter(({ elementId, viewedTimestamp }) => elementId === boardId && !viewedTimestamp)
    .map(({ _id }) => _id),
);

/** Whoever is on a board knows that it was shared with them. */
export function useMarkShareAsSeen() {
  const dispatch = useAppDispatch();
  const notificationIds = useAppSelector(getUnseenShareIds);

  useEffect(() => {
    if (notificationIds.length > 0) dispatch(markNotificationsAsSeen(notificationIds));
  }, [dispatch, notificationIds]);
}
