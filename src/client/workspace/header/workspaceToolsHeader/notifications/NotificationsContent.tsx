/*
 * Shows two tabs: the grouped notifications, and the boards that have users active on them. The
 * top component records that the user has looked and keeps the time of the look before, which it
 * hands down so that each group can be told new or old. The list takes notifications, groups and
 * fetch state from the store, and requests the data that the notifications refer to whenever they
 * change. Older ones are loaded through fetchOlder, which is also the retry after a failed load.
 */
import { useEffect, useState } from 'react';
import { StyledButton } from '../../../../components/buttons/StyledButton.tsx';
import { Icon } from '../../../../components/icons/Icon.tsx';
import {
  EmptyPopupMessage,
  PopupEmptyContent,
  PopupErrorMessage,
} from '../../../../components/popupPanel/types/popupMessages.tsx';
import { Tab } from '../../../../components/tabs/Tab.tsx';
import { Tabs } from '../../../../components/tabs/Tabs.tsx';
import { getActiveUsersByCollaborativeBoards } from '../../../../notifications/liveEditingSelector.ts';
import { markAllNotificationsAsSeen } from '../../../../notifications/notificationActions.ts';
import { fetchReferencedNotificationsData } from '../../../../notifications/notificationDataFetchActions.ts';
import {
  getLastCheckedNotifications,
  getNotificationGroups,
} from '../../../../notifications/notificationGroupsSelector.ts';
import {
  getHasMoreNotificationsSelector,
  getNotifications,
  getNotificationsFetchState,
} from '../../../../notifications/notificationsSelector.ts';
import { fetchNotifications } from '../../../../notifications/notificationsService.ts';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
import { markNotificationsChecked } from '../../../../user/currentUserActions.ts';
import { getCurrentUserId } from '../../../../user/currentUserSelector.ts';
import { getBoardShareHelpUrl } from '../../../../utils/linkConstants.ts';
import { ignoreFetchFailure } from '../../../../utils/services/http/asyncResource/asyncResource.ts';
import {
  isAsyncEntityError,
  isAsyncEntityFetched,
} from '../../../../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { NotificationEntryLiveEditing } from './NotificationEntry.tsx';
import { NotificationGroup } from './NotificationGroup.tsx';
import './NotificationsContent.scss';

const TABS = { NOTIFICATIONS: 'NOTIFICATIONS', USERS: 'USERS' } as const;

/** Answers the time of the look before this one: against the stored time nothing would ever be new. */
function useRecordCheck() {
  const dispatch = useAppDispatch();
  // useState keeps the value of the first render, so later changes in the store do not reach it.
  // With 100 stored on opening, a group stamped 150 stays new for as long as the panel is mounted,
  // even after the dispatch below.
  const [previousCheck] = useState(useAppSelector(getLastCheckedNotifications));

  useEffect(() => {
    dispatch(markNotificationsChecked());
    // Recorded again on unmount, so that what arrived while the panel was open does not count as
    // new next time.
    return () => dispatch(markNotificationsChecked());
  }, [dispatch]);
  return previousCheck;
}

function NotificationsList({ previousCheck }: { previousCheck: number }) {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const notifications = useAppSelector(getNotifications);
  const groups = useAppSelector(getNotificationGroups);
  const hasMore = useAppSelector(getHasMoreNotificationsSelector);
  const fetchState = useAppSelector(getNotificationsFetchState);
  // The first item's timestamp is the cursor, which relies on the list running from oldest to
  // newest. With an empty list `before` is undefined, so the same call can repeat a first load
  // that failed.
  const fetchOlder = () =>
    dispatch(fetchNotifications({ before: notifications[0]?.timestamp })).catch(ignoreFetchFailure);

  // Runs again for each new notifications array, so that a page added by fetchOlder gets its
  // referenced data too.
  useEffect(() => {
    void dispatch(fetchReferencedNotificationsData(notifications));
  }, [dispatch, notifications]);

  // Error, spinner and empty message are kept to the case with nothing to list; once there are
  // groups, a failed request for older ones leaves them on screen.
  if (groups.length === 0) {
    if (isAsyncEntityError(fetchState)) {
      return <PopupErrorMessage description="There was a problem loading your notifications" onCtaClick={fetchOlder} />;
    }
    // Has to follow the error test: a failed first load that does not count as fetched would
    // otherwise keep the spinner turning.
    if (!isAsyncEntityFetched(fetchState)) return <PopupEmptyContent showSpinner />;
    return (
      <EmptyPopupMessage
        image={<Icon name="nav-notifications" />}
        message="If you share a board, we’ll notify you when someone makes a change"
        secondary={
          <a href={getBoardShareHelpUrl()} target="_blank" rel="noopener noreferrer">
            Find out more about shared boards
          </a>
        }
      />
    );
  }

  // A group is new only if its timestamp is strictly later than the previous check; an equal one
  // is not.
  return (
    <>
      <ul>
        {groups.map((group) => (
          <NotificationGroup key={group.id} group={group} isNew={group.timestamp > previousCheck} />
        ))}
      </ul>
      <footer>
        {hasMore && (
          <StyledButton className="secondary thin" busy={fetchState?.fetching} onClick={fetchOlder}>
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
  // Called here rather than in the list, because switching tabs unmounts the list: there, each
  // return to the tab would take a fresh previous time and new groups would turn old.
  const previousCheck = useRecordCheck();
  const activeBoards = useAppSelector(getActiveUsersByCollaborativeBoards);
  // Counts a user once per board: boards with users [a, b] and [a] give 3. Zero disables the tab.
  const activeUserCount = activeBoards.flatMap(({ userIds }) => userIds).length;

  const tabs = [
    <Tab key={TABS.NOTIFICATIONS} tabId={TABS.NOTIFICATIONS}>
      Notifications
    </Tab>,
    <Tab key={TABS.USERS} tabId={TABS.USERS} disabled={activeUserCount === 0}>
      Online now <span className="count-indicator">{activeUserCount}</span>
    </Tab>,
  ];

  return (
    <Tabs className="NotificationsContent" tabs={tabs} initialActiveTab={TABS.NOTIFICATIONS}>
      {(activeTab) =>
        activeTab === TABS.USERS ? (
          activeBoards.map((board) => <NotificationEntryLiveEditing key={board.boardId} {...board} />)
        ) : (
          <NotificationsList previousCheck={previousCheck} />
        )
      }
    </Tabs>
  );
}
