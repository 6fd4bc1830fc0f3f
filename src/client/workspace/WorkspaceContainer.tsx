import { memo, useEffect, useRef } from 'react';
import { WorkspaceModalManager, type WorkspaceModals } from '../components/modal/WorkspaceModalManager.tsx';
import { usePreloadCardEditor } from '../element/card/editor/usePreloadCardEditor.ts';
import { ElementFilterFocusedManager } from '../element/elementFilter/ElementFilterFocusedManager.tsx';
import { AppMultipleRefreshHandler } from '../offline/AppMultipleRefreshHandler.ts';
import { LazyLiveCollaborationManager } from '../remoteActivity/liveCollaboration/lazyLiveViews.tsx';
import { useAppSelector } from '../store/storeHooks.ts';
import { CollaborationManager } from '../utils/collaboration/CollaborationManager.tsx';
import { DRAG_TYPE_CLASS_SUFFIXES, type DragType } from '../utils/dnd/dragTypes.ts';
import { getCurrentBoardPermissions } from '../utils/permissions/permissionsSelector.ts';
import { DesktopWorkspace } from './DesktopWorkspace.tsx';
import { WorkspaceDndProvider } from './dnd/WorkspaceDndProvider.tsx';
import { WorkspaceDragLayer } from './dnd/WorkspaceDragLayer.tsx';
import { WorkspaceKeyboardShortcutHandler } from './shortcuts/WorkspaceKeyboardShortcutHandler.tsx';
import { WorkspaceWelcomeMessageModal } from './welcomeMessage/WorkspaceWelcomeMessageModal.tsx';
import { pageTitleSelector } from './workspaceSelector.ts';

/** The modals that open by name and have no route. */
const WORKSPACE_MODALS: WorkspaceModals = {};

function usePageTitle() {
  const pageTitle = useAppSelector(pageTitleSelector);

  useEffect(() => {
    const titleBefore = document.title;
    document.title = pageTitle;
    return () => {
      document.title = titleBefore;
    };
  }, [pageTitle]);
}

/** The frame of an open board, with the managers that live as long as it does. */
export const WorkspaceContainer = memo(function WorkspaceContainer({ currentBoardId }: { currentBoardId: string }) {
  const permissions = useAppSelector(getCurrentBoardPermissions);
  const wrapperRef = useRef<HTMLDivElement>(null);
  usePageTitle();
  usePreloadCardEditor();

  // Set on the node, so that a drag redraws nothing.
  function setIsDragging(isDragging: boolean, itemType: DragType) {
    for (const [type, suffix] of Object.entries(DRAG_TYPE_CLASS_SUFFIXES)) {
      wrapperRef.current?.classList.toggle(`workspace-dragging-${suffix}`, isDragging && type === itemType);
    }
  }

  return (
    <CollaborationManager currentBoardId={currentBoardId}>
      <WorkspaceDndProvider>
        <div ref={wrapperRef} className="WorkspaceWrapper">
          <DesktopWorkspace currentBoardId={currentBoardId} />
          <ElementFilterFocusedManager />
          <WorkspaceModalManager modals={WORKSPACE_MODALS} currentBoardId={currentBoardId} />
          <WorkspaceWelcomeMessageModal currentBoardId={currentBoardId} />
          <WorkspaceDragLayer currentBoardId={currentBoardId} permissions={permissions} setIsDragging={setIsDragging} />
          <WorkspaceKeyboardShortcutHandler />
          <LazyLiveCollaborationManager currentBoardId={currentBoardId} />
          <AppMultipleRefreshHandler />
        </div>
        <div id="mention-mount-point" />
      </WorkspaceDndProvider>
    </CollaborationManager>
  );
});
