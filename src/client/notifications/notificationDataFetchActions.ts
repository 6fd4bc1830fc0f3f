import { compact, uniq } from 'es-toolkit';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { fetchElements } from '../element/elementService.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { fetchUsersById } from '../user/userService.ts';

/** People and boards. A record carries its own texts and titles, so it can be shown though this fails. */
export const fetchReferencedNotificationsData =
  (notifications: Notification[]): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const userIds = compact(notifications.flatMap(({ actorIds = [], shareActorId }) => [...actorIds, shareActorId]));
    const elementIds = uniq(
      notifications.filter(({ type }) => type !== NotificationType.UNSHARE).map(({ elementId }) => elementId),
    );
    await Promise.allSettled([
      dispatch(fetchUsersById(userIds)),
      elementIds.length > 0 && dispatch(fetchElements({ elementIds, loadAncestors: true })),
    ]);
  };
