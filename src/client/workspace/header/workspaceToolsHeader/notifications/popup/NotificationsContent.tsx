import { useEffect, useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import {
  EmptyPopupMessage,
  PopupEmptyContent,
  PopupErrorMessage,
} from '#client/components/popupPanel/types/popupMessages.tsx';
import { Tab } from '#client/components/tabs/Tab.tsx';
import { Tabs } from '#client/components/tabs/Tabs.tsx';
import {
  getActiveUsersByCollaborativeBoards,
  getActiveUsersOnCollaborativeBoardsCount,
} from '#client/notifications/liveEditingSelector.ts';
import {
  fetchNotifications,
  fetchOlderNotifications,
  markAllNotificationsAsSeen,
} from '#client/notifications/notificationActions.ts';
import {
  getLastCheckedNotifications,
  getNotificationGroups,
} from '#client/notifications/notificationGroupsSelector.ts';
import {
  getHasMoreNotificationsSelector,
  getNotificationsFetchError,
  hasNotificationsFetchErrorSelector,
  isFetchedNotificationsSelector,
  isFetchingNotificationsSelector,
} from '#client/notifications/notificationsSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { markNotificationsChecked } from '#client/user/currentUserActions.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { classNames } from '#client/utils/classNames.ts';
import { describeFailure } from '#client/utils/errorUtil.ts';
import { getBoardShareHelpUrl } from '#client/utils/linkConstants.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { NotificationEntryLiveEditing } from './NotificationEntryLiveEditing.tsx';
import { NotificationGroup } from './NotificationGroup.tsx';
import './NotificationsContent.scss';

const TABS = { NOTIFICATIONS: 'NOTIFICATIONS', USERS: 'USERS' } as const;

/** Answers the time of the look before this one: against the stored time nothing would ever be new. */
function useRecordCheck() {
  const dispatch = useAppDispatch();
  const [previousLastCheckedNotifications] = useState(useAppSelector(getLastCheckedNotifications));

  useEffect(() => {
    dispatch(markNotificationsChecked());
    return () => dispatch(markNotificationsChecked());
  }, [dispatch]);
  return previousLastCheckedNotifications;
}

const NoNotificationsMessage = () => (
  <EmptyPopupMessage
    image={<Icon name="nav-notifications" />}
    message="If you share a board, we'll notify you when someone makes a change"
    secondary={
      <a href={getBoardShareHelpUrl()} target="_blank" rel="noopener noreferrer">
        Find out more about shared boards
      </a>
    }
  />
);

function NotificationsErrorMessage() {
  const dispatch = useAppDispatch();
  const error = useAppSelector(getNotificationsFetchError);
  return (
    <PopupErrorMessage
      description={describeFailure(error, 'There was a problem loading your notifications')}
      onCtaClick={() => dispatch(fetchNotifications({ after: 0 })).catch(ignoreFetchFailure)}
    />
  );
}

/** Shown in place of the tabs until there is anything for them. */
function NotificationsPlaceholder() {
  const isFetched = useAppSelector(isFetchedNotificationsSelector);
  const isFetching = useAppSelector(isFetchingNotificationsSelector);
  const hasFetchError = useAppSelector(hasNotificationsFetchErrorSelector);

  if (hasFetchError && !isFetching) return <NotificationsErrorMessage />;
  return isFetched && !hasFetchError ? <NoNotificationsMessage /> : <PopupEmptyContent showSpinner />;
}

function NotificationsList({ previousLastCheckedNotifications }: { previousLastCheckedNotifications: number }) {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const groups = useAppSelector(getNotificationGroups);
  const hasMore = useAppSelector(getHasMoreNotificationsSelector);
  const isFetching = useAppSelector(isFetchingNotificationsSelector);

  return (
    <>
      <ul>
        {groups.map((group) => (
          <NotificationGroup
            key={group.groupType + group.id}
            group={group}
            isNew={group.timestamp > previousLastCheckedNotifications}
          />
        ))}
      </ul>
      <footer>
        {hasMore && (
          <StyledButton
            className="secondary thin"
            busy={isFetching}
            onClick={() => dispatch(fetchOlderNotifications()).catch(ignoreFetchFailure)}
          >
            Show older
          </StyledButton>
        )}
        {groups.some(({ isUnseen }) => isUnseen) && (
          <StyledButton className="secondary thin" onClick={() => dispatch(markAllNotificationsAsSeen(userId))}>
            Mark all as seen
          </StyledButton>
        )}
      </footer>
    </>
  );
}

export function NotificationsContent() {
  const previousLastCheckedNotifications = useRecordCheck();
  const activeUsersByBoards = useAppSelector(getActiveUsersByCollaborativeBoards);
  const activeUserCount = useAppSelector(getActiveUsersOnCollaborativeBoardsCount);
  const isEmpty = useAppSelector((state) => getNotificationGroups(state).length === 0);
  if (isEmpty) {
    return (
      <div className="NotificationsContent">
        <NotificationsPlaceholder />
      </div>
    );
  }

  const tabs = [
    <Tab key={TABS.NOTIFICATIONS} tabId={TABS.NOTIFICATIONS}>
      Notifications
    </Tab>,
    <Tab key={TABS.USERS} tabId={TABS.USERS} disabled={activeUserCount === 0}>
      Online now{' '}
      <span className={classNames('count-indicator', { online: activeUserCount > 0 })}>{activeUserCount}</span>
    </Tab>,
  ];

  return (
    <Tabs className="NotificationsContent" tabs={tabs} initialActiveTab={TABS.NOTIFICATIONS}>
      {(activeTab) =>
        activeTab === TABS.USERS ? (
          activeUsersByBoards.map((board) => <NotificationEntryLiveEditing key={board.boardId} {...board} />)
        ) : (
          <NotificationsList previousLastCheckedNotifications={previousLastCheckedNotifications} />
        )
      }
    </Tabs>
  );
}
