import { isCurrentBoardRoot } from '#client/element/board/boardSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { isUndoRedoButtonsSettingEnabled } from '#client/user/currentUserSelector.ts';
import { ExportUtil } from '../../export/ExportUtil.tsx';
import { getIsSidebarShown } from '../../sidebar/sidebarSelector.ts';
import { CurrentBoardHeaderStatus } from '../currentBoardHeader/CurrentBoardHeaderStatus.tsx';
import { ViewUtil } from '../currentBoardHeader/viewUtil/ViewUtil.tsx';
import { AppHeaderBreadcrumbs } from './AppHeaderBreadcrumbs.tsx';
import { AccountUtil } from './account/AccountUtil.tsx';
import { SearchUtil } from './boardSearch/SearchUtil.tsx';
import { HelpUtil } from './help/HelpUtil.tsx';
import { NotificationsUtil } from './notifications/NotificationsUtil.tsx';
import { PwaTitleBarStyle } from './PwaTitleBarStyle.tsx';
import { QuickNotesUtil } from './quickNotes/QuickNotesUtil.tsx';
import { UndoRedoUtil } from './undoRedo/UndoRedoUtil.tsx';
import './WorkspaceToolsHeader.scss';

export function WorkspaceToolsHeader() {
  const isRoot = useAppSelector(isCurrentBoardRoot);
  const hasSidebar = useAppSelector(getIsSidebarShown);
  const showUndoRedo = useAppSelector(isUndoRedoButtonsSettingEnabled);

  return (
    <div className="WorkspaceToolsHeader header-tools">
      <PwaTitleBarStyle />
      <AppHeaderBreadcrumbs />
      {/* A root board has no title row to show its status and its view control in. */}
      {isRoot && <CurrentBoardHeaderStatus />}
      <div className="header-utils">
        {isRoot && <ViewUtil />}
        {isRoot && <ExportUtil />}
        {showUndoRedo && <UndoRedoUtil />}
        {!hasSidebar && (
          <>
            <QuickNotesUtil />
            <SearchUtil />
            <HelpUtil />
            <NotificationsUtil />
            <AccountUtil />
          </>
        )}
      </div>
    </div>
  );
}
