import { uniq } from 'es-toolkit';
import { useEffect } from 'react';
import { isShareNotification, type Notification } from '#common/notifications/notificationModel.ts';
import { isNotificationViewed } from '#common/notifications/notificationPropertyUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { currentBoardObservedNotificationIdsSelector } from '../element/activity/boardActivitySelector.ts';
import { selectIsAppVisible } from '../offline/appVisibility/appVisibilitySelector.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { markNotificationsAsObserved, markNotificationsAsSeen } from './notificationActions.ts';
import { getNotifications, getNotificationsSelector } from './notificationsSelector.ts';

/** Whoever is on a board knows that it was shared with them. Anything else is seen with all that it names. */
const notificationIsNowSeen = (notification: Notification) =>
  isShareNotification(notification) ||
  Object.values({ ...notification.details?.elementChanges, ...notification.details?.commentChanges }).every(
    ({ seen }) => seen,
  );

const currentBoardNowSeenNotificationsSelector = createShallowSelector(
  getNotifications,
  getCurrentBoardId,
  (notifications, boardId) =>
    notifications
      .filter((notification) => notification.elementId === boardId && !isNotificationViewed(notification))
      .filter(notificationIsNowSeen)
      .map(({ _id }) => _id),
);

/** The badges on the board in view have told of these, whether or not the user has followed them. */
const getNowObservedIds = createShallowSelector(
  currentBoardObservedNotificationIdsSelector,
  getNotificationsSelector,
  (ids, data) => uniq(ids).filter((id) => !data.getIn([id, 'observedTimestamp'])),
);

export function useMarkSeenNotifications() {
  const dispatch = useAppDispatch();
  const isAppVisible = useAppSelector(selectIsAppVisible);
  const seenIds = useAppSelector(currentBoardNowSeenNotificationsSelector);
  const observedIds = useAppSelector(getNowObservedIds);

  useEffect(() => {
    if (isAppVisible && seenIds.length > 0) dispatch(markNotificationsAsSeen(seenIds));
  }, [dispatch, isAppVisible, seenIds]);

  useEffect(() => {
    if (isAppVisible && observedIds.length > 0) dispatch(markNotificationsAsObserved(observedIds));
  }, [dispatch, isAppVisible, observedIds]);
}
