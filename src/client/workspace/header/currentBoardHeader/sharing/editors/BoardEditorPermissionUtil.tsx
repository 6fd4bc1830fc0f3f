import { useEffect, useState } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { PopupToolButton } from '#client/components/popupPanel/PopupToolButton.tsx';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { TooltipAlignment } from '#client/components/tooltips/tooltipConstants.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { navigateToRootWorkspace } from '#client/routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getDisplayName } from '#client/user/userUtil.ts';
import type { BoardEditorTimes } from '#common/api/sharingApi.ts';
import { isBlocked } from '#common/permissions/permissionUtil.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { formatVisitTime } from '../formatVisitTime.ts';
import { SharingPopup } from '../SharingPopup.tsx';
import { describeSharingFailure, removeSharedUser } from '../sharingService.ts';
import { useLeaveShareModal } from '../useLeaveShareModal.ts';
import { BoardEditorPermissionPopupActions } from './BoardEditorPermissionPopupActions.tsx';
import { type AccessRequest, getPopupSelectorId, hasOnlyInvite } from './boardEditorPermissionUtils.ts';
import type { BoardEditorEntry } from './boardEditorsSelector.ts';

const MobileBoardEditorPermissionSheet = lazyView(
  () => import('./MobileBoardEditorPermissionSheet.tsx'),
  'MobileBoardEditorPermissionSheet',
);

const ERROR_DISPLAY_TIME = 6 * SECOND;

type EditorProps = { editor: BoardEditorEntry; times?: BoardEditorTimes };

const InviteSent = () => (
  <>
    <Icon name="feature-tick" /> Invite sent
  </>
);

function BoardEditorListEntryStatus({ editor, times }: EditorProps) {
  if (isBlocked(editor.permission)) return 'Blocked';
  if (!times) return null;
  if (hasOnlyInvite(editor, times)) return times.isUnreachable ? 'Email refused' : <InviteSent />;
  if (times.lastEdit) return `Edited ${formatVisitTime(times.lastEdit)}`;
  if (times.lastView) return `Viewed ${formatVisitTime(times.lastView)}`;
  return 'Never viewed';
}

/** Says what the editor last did, and opens the choices about their access. */
export function BoardEditorPermissionUtil({ boardId, editor, times }: EditorProps & { boardId: string }) {
  const dispatch = useAppDispatch();
  const leaveFor = useLeaveShareModal();
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const [isUpdating, setIsUpdating] = useState(false);
  const [failure, setFailure] = useState<string>();
  useEffect(() => {
    if (!failure) return;
    const timer = setTimeout(() => setFailure(undefined), ERROR_DISPLAY_TIME);
    return () => clearTimeout(timer);
  }, [failure]);
  const { userId, isCurrentUser } = editor;
  const popupId = getPopupSelectorId(userId);

  async function changeAccess(request: AccessRequest) {
    dispatch(closePopup(popupId, false));
    setIsUpdating(true);
    const isLeaving = isCurrentUser && request === removeSharedUser;
    const change = request({ boardId, userId }).then(() => isLeaving && leaveFor(navigateToRootWorkspace()));
    setFailure(await change.then(() => undefined, describeSharingFailure));
    setIsUpdating(false);
  }

  const status = isUpdating ? <Spinner /> : <BoardEditorListEntryStatus editor={editor} times={times} />;

  return (
    <>
      {isMobile ? (
        <MobileBoardEditorPermissionSheet
          editor={editor}
          status={status}
          disabled={isUpdating}
          onChange={changeAccess}
        />
      ) : (
        <PopupToolButton
          popupId={popupId}
          title={`Change access of ${getDisplayName(editor.user)}`}
          disabled={isUpdating}
          text={status}
          showArrow
          onToggle={(isOpen) => isOpen && setFailure(undefined)}
        />
      )}
      <SharingPopup popupId={popupId} className="BoardEditorPermissionPopup" alignment={TooltipAlignment.END}>
        <BoardEditorPermissionPopupActions editor={editor} onChange={changeAccess} />
      </SharingPopup>
      {failure && (
        <div className="failure" role="alert">
          {failure}
        </div>
      )}
    </>
  );
}
