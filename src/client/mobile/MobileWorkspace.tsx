import { useEffect, useRef } from 'react';
import { ZoomToast } from '../canvas/zoom/ZoomToast.tsx';
import { WorkspaceTooltipManager } from '../components/tooltips/WorkspaceTooltipManager.tsx';
import { isCurrentBoardCached } from '../element/board/boardSelector.ts';
import { isCurrentlyEditing } from '../element/editing/currentlyEditingSelector.ts';
import { lazyView } from '../routing/lazyView.tsx';
import { redirectToBoard } from '../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';
import { getLocationPathname } from '../routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getCurrentUserIsGuest, getCurrentUserQuickNotesRootId } from '../user/currentUserSelector.ts';
import { classNames } from '../utils/classNames.ts';
import { selectCanRedo, selectCanUndo } from '../utils/undoRedo/undoRedoSelector.ts';
import { ReportContentSheet } from '../workspace/contentReport/ReportContentSheet.tsx';
import { UndoRedoUtil } from '../workspace/header/workspaceToolsHeader/undoRedo/UndoRedoUtil.tsx';
import { Main } from '../workspace/main/Main.tsx';
import {
  LoadablePresentationMode,
  usePresentationClasses,
} from '../workspace/presentation/LoadablePresentationMode.tsx';
import { getIsPresentationMode } from '../workspace/presentation/presentationSelector.ts';
import { WorkspacePositioner } from '../workspace/WorkspacePositioner.tsx';
import { WorkspaceToasts } from '../workspace/WorkspaceToasts.tsx';
import { MobileCanvasContextMenu } from './contextMenu/MobileCanvasContextMenu.tsx';
import { MobileLandscapeBackButton } from './header/backButtons.tsx';
import { MobileBoardHeader } from './header/MobileBoardHeader.tsx';
import { MobileInbox } from './inbox/MobileInbox.tsx';
import { MobileQuickNotesPage } from './quickNotes/MobileQuickNotesPage.tsx';
import { useFetchQuickNotesOnMount } from './quickNotes/useFetchQuickNotesOnMount.ts';
import { MobileNotificationsSheet } from './sheets/MobileNotificationsSheet.tsx';
import { MobilePresentationSheet } from './sheets/MobilePresentationSheet.tsx';
import { MobileSharingSheet } from './sheets/MobileSharingSheet.tsx';
import { MobileTrashSheet } from './sheets/MobileTrashSheet.tsx';
import { MobileToolbarContainer } from './toolbar/MobileToolbarContainer.tsx';
import './MobileWorkspace.scss';

const LoadableMobileSearchSheet = lazyView(() => import('./sheets/MobileSearchSheet.tsx'), 'MobileSearchSheet');

/** While a text is written, the room above the keyboard is for the text. */
const showsUndoRedo = (state: RootState) =>
  (selectCanUndo(state) || selectCanRedo(state)) && !isCurrentlyEditing(state) && !getIsPresentationMode(state);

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
  const canStepBack = useAppSelector(showsUndoRedo);
  const presentationClasses = usePresentationClasses();
  useFetchQuickNotesOnMount();
  useQuickNotesAddress(quickNotesRootId);

  return (
    <div ref={workspaceRef} className={classNames('MobileWorkspace Workspace workspace-ready', presentationClasses)}>
      <MobileBoardHeader />
      <MobileLandscapeBackButton />
      <WorkspacePositioner currentBoardId={currentBoardId}>
        {isQuickNotes ? (
          <MobileQuickNotesPage rootId={currentBoardId} />
        ) : (
          !isCached && <Main currentBoardId={currentBoardId} InboxView={MobileInbox} />
        )}
      </WorkspacePositioner>
      {canStepBack && <UndoRedoUtil />}
      <LoadablePresentationMode currentBoardId={currentBoardId} />
      <MobileToolbarContainer currentBoardId={currentBoardId} />
      <MobileCanvasContextMenu workspaceRef={workspaceRef} />
      <MobilePresentationSheet />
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
