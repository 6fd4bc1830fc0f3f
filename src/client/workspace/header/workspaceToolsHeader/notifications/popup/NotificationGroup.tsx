/*
 * Picks a view by the group's type and renders it inside an error boundary, so that one bad group
 * does not take down the list. Each view works out figure, text, url and click action, and leaves
 * the markup to BaseNotificationGroup. The views differ in what a click settles: an element group
 * marks only what the board itself cannot, a template group marks everything, and a general group
 * has no link to click.
 */
import type { ComponentType } from 'react';
import { ErrorBoundary } from '#client/components/error/ErrorBoundary.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { ListItemBoardIcon } from '#client/components/popupPanel/listItems/ListItemBoardIcon.tsx';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { ELEMENT_FILTER_CONTEXTS } from '#client/element/elementFilter/elementFilterConstants.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { markNotificationsAsSeen } from '#client/notifications/notificationActions.ts';
import { withQuery } from '#client/routing/locationUtils.ts';
import { ROUTE_QUERY_KEYS } from '#client/routing/routingConstants.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { globalGridSizeSelector } from '#client/utils/grid/gridSizeSelector.ts';
import { isRootBoardElement } from '#common/elements/utils/elementLocationUtils.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { type NotificationGroupType, NotificationType } from '#common/notifications/notificationConstants.ts';
import { getNotificationKind } from '#common/notifications/notificationKinds.ts';
import { getNotificationPermissionId, isNotificationViewed } from '#common/notifications/notificationPropertyUtils.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { BaseNotificationGroup, type NotificationGroupProps } from './BaseNotificationGroup.tsx';
import { NotificationGroupToolsOptOutUtil } from './NotificationGroupToolsOptOutUtil.tsx';

function NotificationGroupElement({ group, isNew }: NotificationGroupProps) {
  const { id, notifications } = group;
  const dispatch = useAppDispatch();
  const gridSize = useAppSelector(globalGridSizeSelector);
  const element = useAppSelector((state) => getElements(state).get(id));
  // Reads the first notification only, so the group must not be empty; if it is, this throws and
  // the boundary in NotificationGroup shows its fallback.
  const isClosed = notifications[0].type === NotificationType.UNSHARE;
  // Left undefined for a closed group even when the store still holds the element, so that neither
  // its icon nor the opt-out menu is offered.
  const board = !isClosed && isBoard(element) ? element : undefined;
  // The notification about the board itself, if there is one. It supplies the permission id for
  // the url and a title for when the store has none.
  const own = notifications.find(({ elementId }) => elementId === id);
  // An undefined url turns the head and all entries into plain text, which also keeps handleOpen
  // from running.
  const url = isClosed ? undefined : getBoardUrl({ boardId: id, permissionId: getNotificationPermissionId(own) });

  /** What nothing on the board marks cannot be settled by looking at that. */
  function handleOpen() {
    // A kind that getNotificationKind does not know has no marks either, so it is settled by the
    // click instead of staying unseen.
    const unmarked = notifications.filter(
      (notification) => !isNotificationViewed(notification) && !getNotificationKind(notification)?.marks,
    );
    // Opening a group with nothing to settle dispatches no action.
    if (unmarked.length > 0) dispatch(markNotificationsAsSeen(unmarked.map(({ _id }) => _id)));
  }

  return (
    <BaseNotificationGroup
      group={group}
      isNew={isNew}
      className="NotificationGroupElement"
      figure={
        board ? (
          <ListItemBoardIcon element={board} gridSize={gridSize} size={4} />
        ) : (
          <div className="ReplacementBoardIcon">
            <Icon name="notification-unshare-board" />
          </div>
        )
      }
      text={getTitle(board) || own?.details?.elementTitle || 'Untitled board'}
      actions={board && !isRootBoardElement(board) && <NotificationGroupToolsOptOutUtil group={group} />}
      url={url}
      onClick={handleOpen}
    />
  );
}

/** Marks the template on the board in view. */
function NotificationGroupTemplate({ group, isNew }: NotificationGroupProps) {
  const { id, notifications } = group;
  const dispatch = useAppDispatch();
  // The link goes to the board the user is already on, not to the template: the template's id
  // travels in the query as a filter.
  const currentBoardId = useAppSelector(getCurrentBoardId);
  const title = useAppSelector((state) => getTitle(getElements(state).get(id)));
  // The click sends the ids of all notifications in the group, seen ones included, without the
  // filtering that element groups do.
  return (
    <BaseNotificationGroup
      group={group}
      isNew={isNew}
      className="NotificationGroupTemplate"
      figure={<Icon name="old-notification-template" />}
      text={title || notifications[0].details?.elementTitle || 'Untitled board'}
      url={withQuery(`/${currentBoardId}`, {
        [ROUTE_QUERY_KEYS.FILTER_IDS]: id,
        [ROUTE_QUERY_KEYS.FILTER_CONTEXT]: ELEMENT_FILTER_CONTEXTS.TEMPLATE,
      })}
      onClick={() => dispatch(markNotificationsAsSeen(notifications.map(({ _id }) => _id)))}
    />
  );
}

/**
 * Being a Record over NotificationGroupType, this needs a view for each group type before it
 * compiles.
 */
const GROUP_VIEWS: Record<NotificationGroupType, ComponentType<NotificationGroupProps>> = {
  ELEMENT: NotificationGroupElement,
  TEMPLATE: NotificationGroupTemplate,
  // Has neither url nor text, so the head carries just the indicator and the entries do the
  // telling.
  GENERAL: (props) => <BaseNotificationGroup {...props} className="NotificationGroupGeneral" />,
};

/**
 * Keeps the li, since it takes the place of a group inside a list.
 */
const UnreadableNotification = () => (
  <li className="NotificationGroup">
    <div className="group-entry">This notification can’t be shown</div>
  </li>
);

/**
 * The boundary is set around each group separately: if one throws while rendering, its neighbours
 * still show.
 */
export function NotificationGroup(props: NotificationGroupProps) {
  const GroupView = GROUP_VIEWS[props.group.groupType];
  return (
    <ErrorBoundary ErrorRenderer={UnreadableNotification}>
      <GroupView {...props} />
    </ErrorBoundary>
  );
}
