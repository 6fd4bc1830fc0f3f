import { memo, useEffect, useRef } from 'react';
import { canGiveFeedback, canSave } from '#common/permissions/permissionUtil.ts';
import { WorkspaceModalManager, type WorkspaceModals } from '../components/modal/WorkspaceModalManager.tsx';
import { LoadableClearSearchToast } from '../components/search/LoadableClearSearchToast.tsx';
import { LoadableWorkspaceDebugTools } from '../debug/loadableDebugViews.tsx';
import { UploadManager } from '../element/attachments/UploadManager.tsx';
import { usePreloadCardEditor } from '../element/card/editor/usePreloadCardEditor.ts';
import { UnsavedCommentWindowCloseBlocker } from '../element/comment/UnsavedCommentWindowCloseBlocker.ts';
import { EarlyTypingCatcher } from '../element/editing/EarlyTypingCatcher.tsx';
import { ElementFilterFocusedManager } from '../element/elementFilter/ElementFilterFocusedManager.tsx';
import { newNotificationsCountSelector } from '../notifications/notificationGroupsSelector.ts';
import { AppMultipleRefreshHandler } from '../offline/AppMultipleRefreshHandler.ts';
import { getIsTouchSelector, selectIsMobileAppMode } from '../platform/platformSelector.ts';
import { LoadableLiveCollaborationManager } from '../remoteActivity/liveCollaboration/loadableLiveViews.tsx';
import { lazyView } from '../routing/lazyView.tsx';
import { useAppSelector } from '../store/storeHooks.ts';
import { classNames } from '../utils/classNames.ts';
import { CollaborationManager } from '../utils/collaboration/CollaborationManager.tsx';
import { DRAG_TYPE_CLASS_SUFFIXES, type DragType } from '../utils/dnd/dragTypes.ts';
import { getCurrentBoardPermissions } from '../utils/permissions/permissionsSelector.ts';
import { UnsavedEditsWindowCloseBlocker } from '../utils/socket/UnsavedEditsWindowCloseBlocker.ts';
import { WorkspaceClipboardHandler } from './clipboard/WorkspaceClipboardHandler.tsx';
import { ContextMenuManager } from './contextMenu/ContextMenuManager.tsx';
import { WorkspaceDndProvider } from './dnd/WorkspaceDndProvider.tsx';
import { WorkspaceDragLayer } from './dnd/WorkspaceDragLayer.tsx';
import { LoadableShareModal } from './header/currentBoardHeader/sharing/loadableShareModal.ts';
import { WorkspaceOnboarding } from './onboarding/WorkspaceOnboarding.tsx';
import { InputMethodField } from './shortcuts/InputMethodField.tsx';
import { LoadableShortcutsModal } from './shortcuts/shortcutsModal/loadableShortcutsViews.ts';
import { WorkspaceKeyboardShortcutHandler } from './shortcuts/WorkspaceKeyboardShortcutHandler.tsx';
import { getIsSidebarShown } from './sidebar/sidebarSelector.ts';
import { LoadableAiFeedbackModal } from './toolbar/aiAssistant/LoadableAiFeedbackModal.ts';
import { WorkspaceSwitch } from './WorkspaceSwitch.tsx';
import { WorkspaceWelcomeMessageModal } from './welcomeMessage/WorkspaceWelcomeMessageModal.tsx';
import { pageTitleSelector } from './workspaceSelector.ts';

const Sidebar = lazyView(() => import('./sidebar/Sidebar.tsx'), 'Sidebar');
const TouchManager = lazyView(() => import('./touchGestures/TouchManager.tsx'), 'TouchManager');

/** The modals that open by name and have no route. */
const WORKSPACE_MODALS: WorkspaceModals = {
  SHARE: LoadableShareModal,
  SHORTCUTS: LoadableShortcutsModal,
  AI_REPORT_FEEDBACK: LoadableAiFeedbackModal,
  TABLE_ANNOUNCEMENT: lazyView(
    () => import('./announcementModal/TableAnnouncementModal.tsx'),
    'TableAnnouncementModal',
  ),
};

function usePageTitle() {
  const pageTitle = useAppSelector(pageTitleSelector);
  const newCount = useAppSelector(newNotificationsCountSelector);

  useEffect(() => {
    const titleBefore = document.title;
    document.title = newCount > 0 ? `(${newCount}) ${pageTitle}` : pageTitle;
    return () => {
      document.title = titleBefore;
    };
  }, [pageTitle, newCount]);
}

/** The frame of an open board, with the managers that live as long as it does. */
export const WorkspaceContainer = memo(function WorkspaceContainer({ currentBoardId }: { currentBoardId: string }) {
  const permissions = useAppSelector(getCurrentBoardPermissions);
  const hasSidebar = useAppSelector(getIsSidebarShown);
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const expectsTouch = useAppSelector((state) => getIsTouchSelector(state) || selectIsMobileAppMode(state));
  const wrapperRef = useRef<HTMLDivElement>(null);
  usePageTitle();
  usePreloadCardEditor(canSave(permissions) || canGiveFeedback(permissions));

  // The class is set on the node, so that a drag redraws nothing.
  function setIsDragging(isDragging: boolean, itemType: DragType) {
    for (const [type, suffix] of Object.entries(DRAG_TYPE_CLASS_SUFFIXES)) {
      wrapperRef.current?.classList.toggle(`workspace-dragging-${suffix}`, isDragging && type === itemType);
    }
  }

  return (
    <CollaborationManager currentBoardId={currentBoardId}>
      <WorkspaceDndProvider>
        <div ref={wrapperRef} className={classNames('WorkspaceWrapper', { 'show-sidebar': hasSidebar })}>
          {hasSidebar && <Sidebar />}
          <WorkspaceSwitch currentBoardId={currentBoardId} />
          <ElementFilterFocusedManager key={currentBoardId} />
          <LoadableClearSearchToast />
          <WorkspaceModalManager modals={WORKSPACE_MODALS} currentBoardId={currentBoardId} />
          <WorkspaceOnboarding />
          <WorkspaceWelcomeMessageModal currentBoardId={currentBoardId} />
          <WorkspaceDragLayer currentBoardId={currentBoardId} permissions={permissions} setIsDragging={setIsDragging} />
          <WorkspaceKeyboardShortcutHandler />
          <InputMethodField />
          <WorkspaceClipboardHandler />
          {!isMobile && <ContextMenuManager />}
          <LoadableLiveCollaborationManager currentBoardId={currentBoardId} />
          {expectsTouch && <TouchManager workspaceRef={wrapperRef} currentBoardId={currentBoardId} />}
          <UploadManager />
          <AppMultipleRefreshHandler />
          <UnsavedCommentWindowCloseBlocker />
          <UnsavedEditsWindowCloseBlocker />
          <EarlyTypingCatcher />
        </div>
        <div id="mention-mount-point" />
        <LoadableWorkspaceDebugTools />
      </WorkspaceDndProvider>
    </CollaborationManager>
  );
});
