import { groupBy, uniqBy } from 'es-toolkit';
import { getViewersKey, type NotificationGroupRecord } from '#client/notifications/notificationGroupsSelector.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { getNotificationView } from './NotificationDetails.tsx';

export type NamedBoard = { id: string; title?: string };

/** An entry with `viewedBoards` stands for the same people's views of several boards. */
export type NotificationEntry = { notification: Notification; viewedBoards?: NamedBoard[] };

export function getNotificationEntries({ notifications }: NotificationGroupRecord): NotificationEntry[] {
  const alike = groupBy(notifications.filter(getNotificationView), (notification) =>
    notification.type === NotificationType.BOARD_VIEW ? getViewersKey(notification) : notification._id,
  );
  return Object.values(alike).map((members) => {
    const boards = uniqBy(members, ({ elementId }) => elementId).map(({ elementId, details }) => ({
      id: elementId,
      title: details?.elementTitle,
    }));
    return { notification: members[0], viewedBoards: boards.length > 1 ? boards : undefined };
  });
}
