/*
 * Renders one board's notifications as a list item: a head with icon, title and indicator, then
 * one row for each entry that getNotificationEntries makes of the group. The item links to the
 * board unless its first notification is of type UNSHARE. Opening that link marks as seen just the
 * notifications whose type is in UNMARKED_TYPES. The board element comes from the store, so the
 * icon, the title and the mute button depend on whether it is there.
 */
import { isRootBoardElement } from '#common/elements/utils/elementLocationUtils.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { AnchorButton } from '../../../../components/buttons/AnchorButton.tsx';
import { Icon } from '../../../../components/icons/Icon.tsx';
import { ListItemBoardIcon } from '../../../../components/popupPanel/listItems/ListItemBoardIcon.tsx';
import { getElements } from '../../../../element/selectors/elementSelector.ts';
import { markNotificationsAsSeen } from '../../../../notifications/notificationActions.ts';
import type { NotificationGroupRecord } from '../../../../notifications/notificationGroupsSelector.ts';
import { useBoardSubscription } from '../../../../notifications/preferences/useBoardSubscription.ts';
import { Link } from '../../../../routing/Link.tsx';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
import { classNames } from '../../../../utils/classNames.ts';
import { getGridSize } from '../../../../utils/grid/gridSizeSelector.ts';
import { NotificationListEntry } from './NotificationEntry.tsx';
import { getNotificationEntries } from './notificationEntries.ts';

/**
 * The label names the action, not the state: a subscribed user reads "Mute edits", and the click
 * hands the negated value to the setter.
 */
function SubscriptionButton({ boardId }: { boardId: string }) {
  const [isSubscribed, setSubscribed] = useBoardSubscription(boardId);
  return (
    <div className="group-actions">
      <AnchorButton onClickFn={() => setSubscribed(!isSubscribed)}>
        {isSubscribed ? 'Mute edits' : 'Unmute edits'}
      </AnchorButton>
    </div>
  );
}

/** Nothing on a board marks these, so looking at the board cannot settle them. */
const UNMARKED_TYPES: NotificationType[] = [
  NotificationType.BOARD_TASKS_REMINDER,
  NotificationType.BOARD_VIEW,
  NotificationType.UNSHARE,
];

export function NotificationGroup({ group, isNew }: { group: NotificationGroupRecord; isNew: boolean }) {
  const { id, notifications, isUnseen } = group;
  const dispatch = useAppDispatch();
  const gridSize = useAppSelector((state) => getGridSize(state));
  const element = useAppSelector((state) => getElements(state).get(id));
  // The first notification alone decides, so a group must hold at least one; an UNSHARE further
  // down leaves the group a link.
  const isClosed = notifications[0].type === NotificationType.UNSHARE;
  // Stays undefined for a closed group even if the element is still in the store, which gives it
  // the replacement icon and no mute button.
  const board = !isClosed && isBoard(element) ? element : undefined;
  // Stands in when the store yields no title. It has to come from a notification about the board
  // itself, since one about another element would name that element.
  const recordedTitle = notifications.find(({ elementId }) => elementId === id)?.details?.elementTitle;

  function handleOpen() {
    // With a viewed BOARD_VIEW, an unviewed BOARD_TASKS_REMINDER and an unviewed COMMENT, only the
    // reminder is kept; the comment stays unseen after the click.
    const unmarked = notifications.filter(
      ({ type, viewedTimestamp }) => !viewedTimestamp && UNMARKED_TYPES.includes(type),
    );
    if (unmarked.length > 0) dispatch(markNotificationsAsSeen(unmarked.map(({ _id }) => _id)));
  }

  const content = (
    <>
      <div className="group-section">
        {board ? (
          <ListItemBoardIcon element={board} gridSize={gridSize} size={4} />
        ) : (
          <div className="ReplacementBoardIcon">
            <Icon name="notification-unshare-board" />
          </div>
        )}
        <div className="group-text">{getTitle(board) || recordedTitle || 'Untitled board'}</div>
        <div className={classNames('indicator', { new: isNew, unseen: isUnseen })} />
      </div>
      {getNotificationEntries(group).map((entry) => (
        <NotificationListEntry key={entry.notification._id} groupId={id} {...entry} />
      ))}
    </>
  );

  // The button is a sibling of the link, not its child, so muting neither navigates nor runs
  // handleOpen.
  return (
    <li className="NotificationGroup">
      {isClosed ? (
        <div className="group-content">{content}</div>
      ) : (
        <Link className="group-content" to={getBoardUrl({ boardId: id })} onClick={handleOpen}>
          {content}
        </Link>
      )}
      {board && !isRootBoardElement(board) && <SubscriptionButton boardId={id} />}
    </li>
  );
}
