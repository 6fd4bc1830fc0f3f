import { useState } from 'react';
import type { BoardEditorTimes } from '#common/api/sharingApi.ts';
import { isBlocked, isFeedbackOnlyAccess, isOwner, isReadOnly } from '#common/permissions/permissionUtil.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { isInvitedUser } from '#common/users/utils/userPropertyUtils.ts';
import { Icon } from '../../../../../components/icons/Icon.tsx';
import { Spinner } from '../../../../../components/loaders/Spinner.tsx';
import { Badge } from '../../../../../components/misc/Badge.tsx';
import { PopupToolButton } from '../../../../../components/popupPanel/PopupToolButton.tsx';
import { closePopup } from '../../../../../components/popupPanel/popupActions.ts';
import { TooltipAlignment } from '../../../../../components/tooltips/tooltipConstants.ts';
import { UserDetailsListEntry } from '../../../../../components/userAvatar/UserDetailsListEntry.tsx';
import { selectIsMobileAppMode } from '../../../../../platform/platformSelector.ts';
import { lazyView } from '../../../../../routing/lazyView.tsx';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import { classNames } from '../../../../../utils/classNames.ts';
import { formatVisitTime } from '../formatVisitTime.ts';
import { SharingPopup } from '../SharingPopup.tsx';
import { describeSharingFailure } from '../sharingService.ts';
import { BoardEditorPermissionMenu } from './BoardEditorPermissionMenu.tsx';
import type { AccessRequest } from './boardEditorPermissionUtils.ts';
import type { BoardEditorEntry } from './boardEditorsSelector.ts';

const MobileBoardEditorPermissionSheet = lazyView(
  async () => (await import('./MobileBoardEditorPermissionSheet.tsx')).MobileBoardEditorPermissionSheet,
);

type EditorProps = { editor: BoardEditorEntry; times?: BoardEditorTimes };

function PermissionBadge({ permission }: { permission: number }) {
  if (isOwner(permission)) return <Badge>Owner</Badge>;
  if (isFeedbackOnlyAccess(permission)) return <Badge>Comment only</Badge>;
  return isReadOnly(permission) && <Badge>Read only</Badge>;
}

const InviteSent = () => (
  <>
    <Icon name="feature-tick" /> Invite sent
  </>
);

function BoardEditorListEntryStatus({ editor, times }: EditorProps) {
  if (isBlocked(editor.permission)) return 'Blocked';
  if (!times) return null;
  if (isInvitedUser(editor.user)) return <InviteSent />;
  if (times.lastEdit) return `Edited ${formatVisitTime(times.lastEdit)}`;
  if (times.lastView) return `Viewed ${formatVisitTime(times.lastView)}`;
  return times.hasViewedParent || !editor.isSpecificallyShared ? 'Never viewed' : <InviteSent />;
}

export function BoardEditorListEntry({ boardId, editor, times }: EditorProps & { boardId: string }) {
  const dispatch = useAppDispatch();
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const [isUpdating, setIsUpdating] = useState(false);
  const [failure, setFailure] = useState<string>();
  const { userId, user, permission, currentlyViewing } = editor;
  const popupId = `user-permission-${userId}`;
  if (!user) return null;

  async function changeAccess(request: AccessRequest) {
    dispatch(closePopup(popupId, false));
    setIsUpdating(true);
    setFailure(await request({ boardId, userId }).then(() => undefined, describeSharingFailure));
    setIsUpdating(false);
  }

  const status = isUpdating ? <Spinner /> : <BoardEditorListEntryStatus editor={editor} times={times} />;

  return (
    <li className={classNames('BoardEditorListEntry', { blocked: isBlocked(permission) })}>
      <UserDetailsListEntry
        user={user}
        size={AVATAR_SIZES.REGULAR}
        currentlyViewing={currentlyViewing}
        nameBadge={<PermissionBadge permission={permission} />}
      />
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
          title="Change access"
          disabled={isUpdating}
          text={status}
          showArrow
          onToggle={(isOpen) => isOpen && setFailure(undefined)}
        />
      )}
      <SharingPopup popupId={popupId} className="BoardEditorPermissionPopup" alignment={TooltipAlignment.END}>
        <BoardEditorPermissionMenu editor={editor} onChange={changeAccess} />
      </SharingPopup>
      {failure && (
        <div className="failure" role="alert">
          {failure}
        </div>
      )}
    </li>
  );
}
