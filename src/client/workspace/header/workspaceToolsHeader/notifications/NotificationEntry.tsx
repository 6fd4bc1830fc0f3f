import { type ReactNode, useEffect } from 'react';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { describeChanges, describeDueDate, describeNotification } from '#common/notifications/notificationTexts.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { formatNameList } from '#common/utils/stringUtil.ts';
import { FriendlyTimestamp } from '../../../../components/datetime/FriendlyTimestamp.tsx';
import { Icon } from '../../../../components/icons/Icon.tsx';
import { UserAvatarGroup } from '../../../../components/userAvatar/UserAvatarGroup.tsx';
import { fetchElements } from '../../../../element/elementService.ts';
import { getElements } from '../../../../element/selectors/elementSelector.ts';
import { Link } from '../../../../routing/Link.tsx';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
import { getUsers } from '../../../../user/usersSelector.ts';
import { getFirstName } from '../../../../user/userUtil.ts';
import { ignoreFetchFailure } from '../../../../utils/services/http/asyncResource/asyncResource.ts';

type EntryProps = {
  /** Nothing where no person has acted. */
  userIds?: string[];
  statement: string;
  time: ReactNode;
  children?: ReactNode;
};

function BaseNotificationEntry({ userIds, statement, time, children }: EntryProps) {
  const users = useAppSelector(getUsers);
  const actors = userIds?.flatMap((id) => users.get(id) ?? []);

  return (
    <div className="BaseNotificationEntry">
      <div className="notification-figure">
        {actors ? (
          <UserAvatarGroup users={actors} size={AVATAR_SIZES.SMALL} />
        ) : (
          <Icon name="notification-reminder-clock" />
        )}
      </div>
      <div className="notification-details">
        {actors && <b>{formatNameList(actors.map((user) => getFirstName(user, 'Someone'))) || 'Someone'} </b>}
        {statement}
        {children}
      </div>
      <div className="notification-time">{time}</div>
    </div>
  );
}

function getDetailLines(notification: Notification) {
  const { text, commentCount = 1, assignments = [], reminders = [] } = notification.details ?? {};
  if (text) return [`“${text}${commentCount > 1 ? '...' : ''}”`];
  if (notification.type === NotificationType.BOARD_UPDATE) return describeChanges(notification);
  return [
    ...assignments.map((assignment) => assignment.text).filter(Boolean),
    ...reminders.map((reminder) => `${describeDueDate(reminder)}: ${reminder.text}`),
  ];
}

export const NotificationListEntry = ({ notification }: { notification: Notification }) => (
  <BaseNotificationEntry
    userIds={notification.actorIds}
    statement={describeNotification(notification)}
    time={<FriendlyTimestamp timestamp={notification.timestamp} />}
  >
    <div className="detail-lines">{getDetailLines(notification).join('\n')}</div>
  </BaseNotificationEntry>
);

export function NotificationEntryLiveEditing({ boardId, userIds }: { boardId: string; userIds: string[] }) {
  const dispatch = useAppDispatch();
  const title = useAppSelector((state) => getTitle(getElements(state).get(boardId)));

  useEffect(() => {
    dispatch(fetchElements({ elementIds: [boardId] })).catch(ignoreFetchFailure);
  }, [dispatch, boardId]);

  const statement = `${userIds.length === 1 ? 'is' : 'are'} viewing ${title || 'a board'}`;
  return (
    <Link className="NotificationEntryLiveEditing" to={getBoardUrl({ boardId })}>
      <BaseNotificationEntry userIds={userIds} statement={statement} time="Now" />
    </Link>
  );
}
