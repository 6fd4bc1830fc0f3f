import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { newNotificationsCountSelector } from '#client/notifications/notificationGroupsSelector.ts';
import { Link } from '#client/routing/Link.tsx';
import { buildBoardUrl, ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { MadeWithQuorvineUtil } from '#client/workspace/header/currentBoardHeader/MadeWithQuorvineUtil.tsx';
import { ToolbarListType, type ToolListProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { canGiveFeedback, canWrite } from '#common/permissions/permissionUtil.ts';
import { openSheet } from '../../structural/sheet/sheetActions.ts';
import { SheetType } from '../../structural/sheet/sheetTypes.ts';

type ListSwitch = { setDefaultToolbarType: (type: ToolbarListType) => void };

const MoreButton = ({ id, hasNews, onClick }: { id: string; hasNews?: boolean; onClick: () => void }) => (
  <Button id={id} className="mobile-util-button" aria-label="More" onClick={onClick}>
    {hasNews && <span className="indicator" />}
    <Icon name="mobile-toolbar-more" />
  </Button>
);

const Tab = ({ boardId, isActive, children }: { boardId?: string; isActive: boolean; children: string }) => (
  <Link
    className="mobile-board-tab"
    to={boardId ? buildBoardUrl({ boardId }) : ROUTE_PATHS.ROOT}
    aria-current={isActive ? 'page' : undefined}
  >
    {children}
  </Link>
);

export function MobileTabsToolList(props: ToolListProps & ListSwitch) {
  const { currentUser, currentBoardId, permissions, setDefaultToolbarType } = props;
  const dispatch = useAppDispatch();
  const hasNews = useAppSelector(newNotificationsCountSelector) > 0;
  const quickNotesId = currentUser.get('quickNotesRootId');
  const isOnQuickNotes = currentBoardId === quickNotesId;
  const boardsTabId = isOnQuickNotes ? currentUser.get('lastViewedBoard') : undefined;

  const add = () =>
    isOnQuickNotes
      ? dispatch(openSheet(SheetType.QuickAddMenu))
      : setDefaultToolbarType(ToolbarListType.CREATE_ELEMENT);

  return (
    <div className="MobileTabsToolList">
      <MoreButton
        id="mobile-more-button"
        hasNews={hasNews}
        onClick={() => setDefaultToolbarType(ToolbarListType.MOBILE_UTILS)}
      />
      <nav>
        <Tab boardId={boardsTabId ?? currentUser.get('rootBoardId')} isActive={!isOnQuickNotes}>
          Your boards
        </Tab>
        <Tab boardId={quickNotesId} isActive={isOnQuickNotes}>
          Quick notes
        </Tab>
      </nav>
      <Button
        id="mobile-new-element-button"
        className="mobile-util-button"
        aria-label="Add"
        disabled={!canWrite(permissions) && !canGiveFeedback(permissions)}
        onClick={add}
      >
        <Icon name="mobile-toolbar-add-element" />
      </Button>
    </div>
  );
}

export const MobileGuestToolList = ({ setDefaultToolbarType }: ListSwitch) => (
  <div className="MobileTabsToolList">
    <MoreButton id="mobile-new-more-button" onClick={() => setDefaultToolbarType(ToolbarListType.MOBILE_GUEST_UTILS)} />
    <MadeWithQuorvineUtil />
  </div>
);
