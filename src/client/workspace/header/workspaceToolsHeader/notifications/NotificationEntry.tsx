import { type ReactNode, useEffect } from 'react';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { describeNotification } from '#common/notifications/notificationTexts.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { formatNameList } from '#common/utils/stringUtil.ts';
import { FriendlyTimestamp } from '../../../../components/datetime/FriendlyTimestamp.tsx';
import { Icon } from '../../../../components/icons/Icon.tsx';
import type { IconName } from '../../../../components/icons/iconSets.ts';
import { UserAvatarGroup } from '../../../../components/userAvatar/UserAvatarGroup.tsx';
import { fetchElements } from '../../../../element/elementService.ts';
import { getElements } from '../../../../element/selectors/elementSelector.ts';
import { Link } from '../../../../routing/Link.tsx';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
import { getUsers } from '../../../../user/usersSelector.ts';
import { getFirstName } from '../../../../user/userUtil.ts';
import { ignoreFetchFailure } from '../../../../utils/services/http/asyncResource/asyncResource.ts';
import { BoardTitleSummary, NotificationDetails } from './NotificationDetails.tsx';
import type { NotificationEntry } from './notificationEntries.ts';
import { getKindIcon } from './notificationIcons.ts';

type EntryProps = {
  /** Nothing where no person has acted. */
  userIds?: string[];
  icon?: IconName;
  statement: string;
  time: ReactNode;
  children?: ReactNode;
};

function BaseNotificationEntry({ userIds, icon, statement, time, children }: EntryProps) {
  const users = useAppSelector(getUsers);
  const actors = userIds?.flatMap((id) => users.get(id) ?? []);

  return (
    <div className="BaseNotificationEntry">
      <div className="notification-figure">
        {actors ? (
          <UserAvatarGroup users={actors} size={AVATAR_SIZES.REGULAR} />
        ) : (
          <Icon name="notification-reminder-clock" />
        )}
        {icon && (
          <div className="overlay-icon">
            <Icon name={icon} />
          </div>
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

export const NotificationListEntry = ({
  notification,
  viewedBoards,
  groupId,
}: NotificationEntry & { groupId: string }) => (
  <BaseNotificationEntry
    userIds={notification.actorIds}
    icon={getKindIcon(notification)}
    statement={`${describeNotification(notification)}${viewedBoards ? ' in:' : ''}`}
    time={<FriendlyTimestamp timestamp={notification.timestamp} />}
  >
    {viewedBoards ? (
      <BoardTitleSummary boards={viewedBoards} groupId={groupId} />
    ) : (
      <NotificationDetails notification={notification} />
    )}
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
      <BaseNotificationEntry userIds={userIds} icon="notification-live" statement={statement} time="Now" />
    </Link>
  );
}
