import { WorkspaceTooltipManager } from '../components/tooltips/WorkspaceTooltipManager.tsx';
import { isCurrentBoardCached } from '../element/board/boardSelector.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { ToastRenderer } from '../structural/toast/ToastRenderer.tsx';
import { classNames } from '../utils/classNames.ts';
import { ExportingZipContainer } from './export/ExportingZipContainer.tsx';
import { AppHeader } from './header/AppHeader.tsx';
import { Main } from './main/Main.tsx';
import { LoadablePresentationMode, usePresentationClasses } from './presentation/LoadablePresentationMode.tsx';
import { Toolbar } from './toolbar/Toolbar.tsx';
import { WorkspacePositioner } from './WorkspacePositioner.tsx';
import { WorkspaceToasts } from './WorkspaceToasts.tsx';
import { hasBoardHeader } from './workspaceSelector.ts';
import './DesktopWorkspace.scss';

export function DesktopWorkspace({ currentBoardId }: { currentBoardId: string }) {
  const isRoot = !useAppSelector(hasBoardHeader);
  const presentationClasses = usePresentationClasses();
  const isCached = useAppSelector(isCurrentBoardCached);

  return (
    <div
      className={classNames('DesktopWorkspace Workspace workspace-ready', {
        'workspace-root-board': isRoot,
        ...presentationClasses,
      })}
    >
      <AppHeader />
      <WorkspacePositioner currentBoardId={currentBoardId}>
        <Toolbar currentBoardId={currentBoardId} />
        {!isCached && <Main currentBoardId={currentBoardId} />}
      </WorkspacePositioner>
      <LoadablePresentationMode currentBoardId={currentBoardId} />
      <ExportingZipContainer />
      <WorkspaceTooltipManager />
      <WorkspaceToasts />
      <ToastRenderer />
    </div>
  );
}
