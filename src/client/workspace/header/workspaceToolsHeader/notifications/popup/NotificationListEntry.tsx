import { describeNotification } from '#common/notifications/notificationTexts.ts';
import { FriendlyTimestamp } from '../../../../../components/datetime/FriendlyTimestamp.tsx';
import { useAppSelector } from '../../../../../store/storeHooks.ts';
import { getUsers } from '../../../../../user/usersSelector.ts';
import { NotificationDetails, ViewedBoardTitleSummary } from './NotificationDetails.tsx';
import type { NotificationEntry } from './notificationEntries.ts';
import {
  BaseNotificationEntry,
  NotificationFigureReminder,
  NotificationFigureUser,
  UserNames,
} from './notificationEntryParts.tsx';
import { getKindIcon } from './notificationIcons.ts';

type NotificationListEntryProps = NotificationEntry & { groupId: string };

export function NotificationListEntry({ notification, viewedBoards, groupId }: NotificationListEntryProps) {
  const users = useAppSelector(getUsers);
  // A reminder comes from nobody.
  const actors = notification.actorIds?.flatMap((id) => users.get(id) ?? []);
  return (
    <BaseNotificationEntry
      figure={
        actors ? (
          <NotificationFigureUser actors={actors} icon={getKindIcon(notification)} />
        ) : (
          <NotificationFigureReminder />
        )
      }
      time={<FriendlyTimestamp timestamp={notification.timestamp} lessThanMinuteMessage="Just now" />}
    >
      {actors && <UserNames users={actors} />} {describeNotification(notification)}
      {viewedBoards ? (
        <>
          {' in:'}
          <ViewedBoardTitleSummary boards={viewedBoards} groupId={groupId} />
        </>
      ) : (
        <NotificationDetails notification={notification} />
      )}
    </BaseNotificationEntry>
  );
}
