import { compact, uniq } from 'es-toolkit';
import type { NotificationBatch } from '#common/notifications/notificationActions.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import {
  getNotificationActorIds,
  getNotificationPermissionId,
  getNotificationShareActorId,
} from '#common/notifications/notificationPropertyUtils.ts';
import { fetchElements } from '../element/elementService.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { fetchUsersById } from '../user/userService.ts';
import { associatePermissionIdToBoard } from '../utils/permissions/permissionsActions.ts';

export const getNamedUserIds = (notifications: NotificationBatch) =>
  compact(
    Object.values(notifications).flatMap((each) => [
      ...getNotificationActorIds(each),
      getNotificationShareActorId(each),
    ]),
  );

/** Fetches the people and boards that notifications name. If it fails they still show: each has texts of its own. */
export const fetchReferencedNotificationsData =
  ({ notifications = [] }: { notifications?: NotificationBatch }): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const batch = Object.values(notifications);
    for (const notification of batch) {
      const { elementId: boardId } = notification;
      const permissionId = getNotificationPermissionId(notification);
      // An older notification may name a link that has been replaced since.
      const isLinkKnown = getState().get('permissions').get('boardPermissionIds').has(boardId);
      if (permissionId && !isLinkKnown) dispatch(associatePermissionIdToBoard({ permissionId, boardId }));
    }

    const elementIds = uniq(
      compact(batch.map(({ type, elementId }) => type !== NotificationType.UNSHARE && elementId)),
    );
    await Promise.allSettled([
      dispatch(fetchUsersById(getNamedUserIds(notifications))),
      elementIds.length > 0 && dispatch(fetchElements({ elementIds, loadAncestors: true })),
    ]);
  };
