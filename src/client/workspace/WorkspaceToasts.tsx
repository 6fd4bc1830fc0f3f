import { isFullAccess } from '#common/permissions/permissionUtil.ts';
import { getTakenId } from '../element/editing/currentlyEditingSelector.ts';
import { EditTakenToast } from '../remoteActivity/EditTakenToast.tsx';
import { lazyView } from '../routing/lazyView.tsx';
import { useAppSelector } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../user/currentUserSelector.ts';
import { getCurrentBoardPermissions, getUnconstrainedPermissions } from '../utils/permissions/permissionsSelector.ts';
import { selectUndoNotice, selectUndoNoticeCount } from '../utils/undoRedo/undoRedoSelector.ts';
import { isCurrentBoardLocked } from './passwordProtected/lockedPreviewSelector.ts';
import { getIsEditingDisabled } from './presentation/presentationSelector.ts';
import { isPublishPreviewModeEnabledSelector } from './preview/previewSelector.ts';
import { UndoNoticeToast } from './UndoNoticeToast.tsx';

const BoardPermissionToast = lazyView(() => import('./permissions/BoardPermissionToast.tsx'), 'BoardPermissionToast');
const GuestBoardRefresher = lazyView(() => import('./permissions/GuestBoardRefresher.ts'), 'GuestBoardRefresher');
const PublishPreviewToast = lazyView(() => import('./preview/PublishPreviewToast.tsx'), 'PublishPreviewToast');

function isRestricted(state: RootState) {
  if (isCurrentBoardLocked(state)) return false;
  // Who keeps a presentation from being edited need not be told.
  const permissions = getIsEditingDisabled(state)
    ? getUnconstrainedPermissions(state)
    : getCurrentBoardPermissions(state);
  return getCurrentUserIsGuest(state) || (permissions > 0 && !isFullAccess(permissions));
}

/** Tells people why they cannot edit the board, go on with an element, or take something back. */
export function WorkspaceToasts() {
  const showPermission = useAppSelector(isRestricted);
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const hasUndoNotice = useAppSelector((state) => selectUndoNotice(state) !== null);
  const undoNoticeCount = useAppSelector(selectUndoNoticeCount);
  const takenId = useAppSelector(getTakenId);
  const isPreview = useAppSelector(isPublishPreviewModeEnabledSelector);

  return (
    <>
      {showPermission && <BoardPermissionToast />}
      {showPermission && isGuest && <GuestBoardRefresher />}
      {hasUndoNotice && <UndoNoticeToast key={undoNoticeCount} />}
      {takenId && <EditTakenToast key={takenId} elementId={takenId} />}
      {isPreview && <PublishPreviewToast />}
    </>
  );
}
