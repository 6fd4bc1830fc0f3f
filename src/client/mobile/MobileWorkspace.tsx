import { useEffect, useRef } from 'react';
import { ZoomToast } from '../canvas/zoom/ZoomToast.tsx';
import { WorkspaceTooltipManager } from '../components/tooltips/WorkspaceTooltipManager.tsx';
import { isCurrentBoardCached } from '../element/board/boardSelector.ts';
import { lazyView } from '../routing/lazyView.tsx';
import { redirectToBoard } from '../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';
import { getLocationPathname } from '../routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { getCurrentUserIsGuest, getCurrentUserQuickNotesRootId } from '../user/currentUserSelector.ts';
import { ReportContentSheet } from '../workspace/contentReport/ReportContentSheet.tsx';
import { Main } from '../workspace/main/Main.tsx';
import { WorkspacePositioner } from '../workspace/WorkspacePositioner.tsx';
import { WorkspaceToasts } from '../workspace/WorkspaceToasts.tsx';
import { MobileCanvasContextMenu } from './contextMenu/MobileCanvasContextMenu.tsx';
import { MobileLandscapeBackButton } from './header/backButtons.tsx';
import { MobileBoardHeader } from './header/MobileBoardHeader.tsx';
import { MobileInbox } from './inbox/MobileInbox.tsx';
import { MobileQuickNotesPage } from './quickNotes/MobileQuickNotesPage.tsx';
import { useFetchQuickNotesOnMount } from './quickNotes/useFetchQuickNotesOnMount.ts';
import { MobileNotificationsSheet } from './sheets/MobileNotificationsSheet.tsx';
import { MobileSharingSheet } from './sheets/MobileSharingSheet.tsx';
import { MobileTrashSheet } from './sheets/MobileTrashSheet.tsx';
import { MobileToolbarContainer } from './toolbar/MobileToolbarContainer.tsx';
import './MobileWorkspace.scss';

const LoadableMobileSearchSheet = lazyView(
  async () => (await import('./sheets/MobileSearchSheet.tsx')).MobileSearchSheet,
);

/** The native apps know the quick notes by a fixed address. */
function useQuickNotesAddress(boardId: string | undefined) {
  const dispatch = useAppDispatch();
  const isAtAddress = useAppSelector(getLocationPathname) === ROUTE_PATHS.MOBILE_QUICK_NOTES;

  useEffect(() => {
    if (isAtAddress && boardId) dispatch(redirectToBoard({ boardId }));
  }, [dispatch, isAtAddress, boardId]);
}

/** The layout for phones: a header, the board or the quick notes, a toolbar below, and sheets for all the rest. */
export function MobileWorkspace({ currentBoardId }: { currentBoardId: string }) {
  const workspaceRef = useRef<HTMLDivElement>(null);
  const quickNotesRootId = useAppSelector(getCurrentUserQuickNotesRootId);
  const isQuickNotes = currentBoardId === quickNotesRootId;
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const isCached = useAppSelector(isCurrentBoardCached);
  useFetchQuickNotesOnMount();
  useQuickNotesAddress(quickNotesRootId);

  return (
    <div ref={workspaceRef} className="MobileWorkspace Workspace workspace-ready">
      <MobileBoardHeader />
      <MobileLandscapeBackButton />
      <WorkspacePositioner currentBoardId={currentBoardId}>
        {isQuickNotes ? (
          <MobileQuickNotesPage rootId={currentBoardId} />
        ) : (
          !isCached && <Main currentBoardId={currentBoardId} InboxView={MobileInbox} />
        )}
      </WorkspacePositioner>
      <MobileToolbarContainer currentBoardId={currentBoardId} />
      <MobileCanvasContextMenu workspaceRef={workspaceRef} />
      {isGuest ? (
        <ReportContentSheet boardId={currentBoardId} />
      ) : (
        <>
          <MobileSharingSheet boardId={currentBoardId} />
          <MobileNotificationsSheet />
          <MobileTrashSheet currentBoardId={currentBoardId} />
          <LoadableMobileSearchSheet />
        </>
      )}
      <WorkspaceTooltipManager />
      <WorkspaceToasts />
      {!isQuickNotes && <ZoomToast key={currentBoardId} />}
    </div>
  );
}
