import { isRootBoardElement } from '#common/elements/utils/elementLocationUtils.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getNotificationBoardUrl } from '#common/notifications/getNotificationBoardUrl.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { getNotificationPermissionId, isNotificationViewed } from '#common/notifications/notificationPropertyUtils.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { Icon } from '../../../../../components/icons/Icon.tsx';
import { ListItemBoardIcon } from '../../../../../components/popupPanel/listItems/ListItemBoardIcon.tsx';
import { getElements } from '../../../../../element/selectors/elementSelector.ts';
import { markNotificationsAsSeen } from '../../../../../notifications/notificationActions.ts';
import type { NotificationGroupRecord } from '../../../../../notifications/notificationGroupsSelector.ts';
import { Link, type LinkProps } from '../../../../../routing/Link.tsx';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import { classNames } from '../../../../../utils/classNames.ts';
import { globalGridSizeSelector } from '../../../../../utils/grid/gridSizeSelector.ts';
import { NotificationGroupToolsOptOutUtil } from './NotificationGroupToolsOptOutUtil.tsx';
import { NotificationListEntry } from './NotificationListEntry.tsx';
import { getNotificationEntries } from './notificationEntries.ts';

/** Nothing on a board marks these, so looking at the board cannot settle them. */
const UNMARKED_TYPES: NotificationType[] = [
  NotificationType.BOARD_TASKS_REMINDER,
  NotificationType.BOARD_VIEW,
  NotificationType.UNSHARE,
];

/** A board that the user can no longer open leads nowhere. */
const MaybeLink = ({
  to,
  onClick,
  ...props
}: Pick<LinkProps, 'className' | 'children' | 'onClick'> & { to?: string }) =>
  to ? <Link to={to} onClick={onClick} {...props} /> : <div {...props} />;

export function NotificationGroup({ group, isNew }: { group: NotificationGroupRecord; isNew: boolean }) {
  const { id, notifications, isUnseen } = group;
  const dispatch = useAppDispatch();
  const gridSize = useAppSelector(globalGridSizeSelector);
  const element = useAppSelector((state) => getElements(state).get(id));
  const isClosed = notifications[0].type === NotificationType.UNSHARE;
  const board = !isClosed && isBoard(element) ? element : undefined;
  const own = notifications.find(({ elementId }) => elementId === id);
  const url = isClosed ? undefined : getBoardUrl({ boardId: id, permissionId: getNotificationPermissionId(own) });

  function handleOpen() {
    const unmarked = notifications.filter(
      (notification) => !isNotificationViewed(notification) && UNMARKED_TYPES.includes(notification.type),
    );
    if (unmarked.length > 0) dispatch(markNotificationsAsSeen(unmarked.map(({ _id }) => _id)));
  }

  return (
    <li className="NotificationGroup BaseNotificationGroup NotificationGroupElement">
      <MaybeLink className="group-section" to={url} onClick={handleOpen}>
        {board ? (
          <ListItemBoardIcon element={board} gridSize={gridSize} size={4} />
        ) : (
          <div className="ReplacementBoardIcon">
            <Icon name="notification-unshare-board" />
          </div>
        )}
        <div className="group-text">{getTitle(board) || own?.details?.elementTitle || 'Untitled board'}</div>
        <div className={classNames('indicator', { new: isNew, unseen: isUnseen })} />
      </MaybeLink>
      {getNotificationEntries(group).map(({ notification, viewedBoards }) => (
        <MaybeLink
          key={notification._id}
          className="group-entry"
          to={url && (viewedBoards ? url : getNotificationBoardUrl(notification))}
          onClick={handleOpen}
        >
          <NotificationListEntry notification={notification} viewedBoards={viewedBoards} groupId={id} />
        </MaybeLink>
      ))}
      {board && !isRootBoardElement(board) && <NotificationGroupToolsOptOutUtil group={group} />}
    </li>
  );
}
