import { Badge } from '#client/components/misc/Badge.tsx';
import { UserDetailsListEntry } from '#client/components/userAvatar/UserDetailsListEntry.tsx';
import { classNames } from '#client/utils/classNames.ts';
import type { BoardEditorTimes } from '#common/api/sharingApi.ts';
import { isBlocked, isFeedbackOnlyAccess, isOwner, isReadOnly } from '#common/permissions/permissionUtil.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { BoardEditorPermissionUtil } from './BoardEditorPermissionUtil.tsx';
import type { BoardEditorEntry } from './boardEditorsSelector.ts';

function PermissionBadge({ permission }: { permission: number }) {
  if (isOwner(permission)) return <Badge className="owner">Owner</Badge>;
  if (isFeedbackOnlyAccess(permission)) return <Badge className="comment">Comment only</Badge>;
  return isReadOnly(permission) && <Badge className="read">Read only</Badge>;
}

type BoardEditorListEntryProps = { boardId: string; editor: BoardEditorEntry; times?: BoardEditorTimes };

export function BoardEditorListEntry(props: BoardEditorListEntryProps) {
  const { user, permission, currentlyViewing } = props.editor;
  if (!user) return null;

  return (
    <li className={classNames('BoardEditorListEntry', { blocked: isBlocked(permission) })}>
      <UserDetailsListEntry
        user={user}
        size={AVATAR_SIZES.REGULAR}
        currentlyViewing={currentlyViewing}
        nameBadge={<PermissionBadge permission={permission} />}
      />
      <BoardEditorPermissionUtil {...props} />
    </li>
  );
}
