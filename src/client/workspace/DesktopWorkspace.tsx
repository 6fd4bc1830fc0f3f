import { WorkspaceTooltipManager } from '../components/tooltips/WorkspaceTooltipManager.tsx';
import { isCurrentBoardCached, isCurrentBoardRoot } from '../element/board/boardSelector.ts';
import { lazyView } from '../routing/lazyView.tsx';
import { useAppSelector } from '../store/storeHooks.ts';
import { ToastRenderer } from '../structural/toast/ToastRenderer.tsx';
import { classNames } from '../utils/classNames.ts';
import { ExportingZipContainer } from './export/ExportingZipContainer.tsx';
import { AppHeader } from './header/AppHeader.tsx';
import { Main } from './main/Main.tsx';
import { getIsHideCommentsEnabled, getIsPresentationMode } from './presentation/presentationSelector.ts';
import { Toolbar } from './toolbar/Toolbar.tsx';
import { WorkspacePositioner } from './WorkspacePositioner.tsx';
import { WorkspaceToasts } from './WorkspaceToasts.tsx';
import './DesktopWorkspace.scss';

const PresentationMode = lazyView(async () => (await import('./presentation/PresentationMode.tsx')).PresentationMode);

export function DesktopWorkspace({ currentBoardId }: { currentBoardId: string }) {
  const isRoot = useAppSelector(isCurrentBoardRoot);
  const isPresenting = useAppSelector(getIsPresentationMode);
  const hidesComments = useAppSelector(getIsHideCommentsEnabled);
  const isCached = useAppSelector(isCurrentBoardCached);

  return (
    <div
      className={classNames('DesktopWorkspace Workspace workspace-ready', {
        'workspace-root-board': isRoot,
        presenting: isPresenting,
        'hide-comments': hidesComments,
      })}
    >
      <AppHeader />
      <WorkspacePositioner currentBoardId={currentBoardId}>
        <Toolbar currentBoardId={currentBoardId} />
        {!isCached && <Main currentBoardId={currentBoardId} />}
      </WorkspacePositioner>
      {isPresenting && <PresentationMode currentBoardId={currentBoardId} />}
      <ExportingZipContainer />
      <WorkspaceTooltipManager />
      <WorkspaceToasts />
      <ToastRenderer />
    </div>
  );
}
