import { isRootBoardElement } from '#common/elements/utils/elementLocationUtils.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { AnchorButton } from '../../../../components/buttons/AnchorButton.tsx';
import { Icon } from '../../../../components/icons/Icon.tsx';
import { ListItemBoardIcon } from '../../../../components/popupPanel/listItems/ListItemBoardIcon.tsx';
import { getElements } from '../../../../element/selectors/elementSelector.ts';
import type { NotificationGroupRecord } from '../../../../notifications/notificationGroupsSelector.ts';
import { useBoardSubscription } from '../../../../notifications/preferences/useBoardSubscription.ts';
import { Link } from '../../../../routing/Link.tsx';
import { useAppSelector } from '../../../../store/storeHooks.ts';
import { classNames } from '../../../../utils/classNames.ts';
import { getGridSize } from '../../../../utils/grid/gridSizeSelector.ts';
import { NotificationListEntry } from './NotificationEntry.tsx';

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

export function NotificationGroup({ group, isNew }: { group: NotificationGroupRecord; isNew: boolean }) {
  const { id, notifications, isUnseen } = group;
  const gridSize = useAppSelector((state) => getGridSize(state));
  const element = useAppSelector((state) => getElements(state).get(id));
  const board = isBoard(element) ? element : undefined;

  return (
    <li className="NotificationGroup">
      <Link to={getBoardUrl({ boardId: id })}>
        <div className="group-section">
          {board ? (
            <ListItemBoardIcon element={board} gridSize={gridSize} size={4} />
          ) : (
            <div className="ReplacementBoardIcon">
              <Icon name="notification-unshare-board" />
            </div>
          )}
          <div className="group-text">
            {getTitle(board) || notifications[0].details?.elementTitle || 'Untitled board'}
          </div>
          <div className={classNames('indicator', { new: isNew, unseen: isUnseen })} />
        </div>
        {notifications.map((notification) => (
          <NotificationListEntry key={notification._id} notification={notification} />
        ))}
      </Link>
      {board && !isRootBoardElement(board) && <SubscriptionButton boardId={id} />}
    </li>
  );
}
