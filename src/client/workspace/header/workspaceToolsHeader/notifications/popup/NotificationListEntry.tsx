import { pascalCase } from 'es-toolkit';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getUsers } from '#client/user/usersSelector.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { describeNotification } from '#common/notifications/notificationTexts.ts';
import { humanTime } from '#common/utils/humanTime.ts';
import { getNotificationView, ViewedBoardTitleSummary } from './NotificationDetails.tsx';
import type { NotificationEntry } from './notificationEntries.ts';
import {
  BaseNotificationEntry,
  EmojiCodesList,
  NotificationFigureReminder,
  NotificationFigureUser,
  UserNames,
} from './notificationEntryParts.tsx';
import { getChangedTypeIcon } from './notificationIcons.ts';

function getEntryClass(type: NotificationType, isGrouped: unknown) {
  if (type === NotificationType.BOARD_TASKS_REMINDER) return 'NotificationEntryTaskReminder';
  return `NotificationEntry${isGrouped ? 'Grouped' : ''}${pascalCase(type)}`;
}

type NotificationListEntryProps = NotificationEntry & { groupId: string };

export function NotificationListEntry({ notification, viewedBoards, groupId }: NotificationListEntryProps) {
  const users = useAppSelector(getUsers);
  const { icon, Details } = getNotificationView(notification) ?? {};
  // A reminder comes from nobody.
  const actors = notification.actorIds?.flatMap((id) => users.get(id) ?? []);
  const names = actors && <UserNames users={actors} />;
  const date = new Date(notification.timestamp);
  return (
    <BaseNotificationEntry
      className={getEntryClass(notification.type, viewedBoards)}
      figure={
        actors ? (
          <NotificationFigureUser actors={actors} icon={icon ?? getChangedTypeIcon(notification)} />
        ) : (
          <NotificationFigureReminder />
        )
      }
      time={
        <time dateTime={date.toJSON()} title={date.toLocaleString()}>
          {humanTime(date)}
        </time>
      }
    >
      {notification.type === NotificationType.REACTION ? (
        <>
          {names} reacted with <EmojiCodesList emojiCodes={notification.details?.emojiCodes} />
        </>
      ) : (
        <span className="notification-statement">
          {names} {describeNotification(notification)}
          {viewedBoards && ' in:'}
        </span>
      )}
      {viewedBoards ? (
        <ViewedBoardTitleSummary boards={viewedBoards} groupId={groupId} />
      ) : (
        Details && <Details notification={notification} />
      )}
    </BaseNotificationEntry>
  );
}
