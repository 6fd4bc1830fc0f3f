import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBlocked, isFeedbackOnlyAccess, isReadOnly } from '#common/permissions/permissionUtil.ts';
import { getGivenName, getUserEmail, isInvitedUser } from '#common/users/utils/userPropertyUtils.ts';
import type { BoardEditorEntry } from './boardEditorsSelector.ts';

function describeAccess(permission: number) {
  if (isReadOnly(permission)) return 'view';
  return isFeedbackOnlyAccess(permission) ? 'comment on' : 'edit';
}

/** Explains access that comes from a board above, where alone it can be changed. */
export function BoardEditorPermissionPopupDescription({ editor }: { editor: BoardEditorEntry }) {
  const { user, permission, sharedBoard } = editor;
  const isPending = isInvitedUser(user) && !isBlocked(permission);
  const ability = isBlocked(permission)
    ? 'cannot open'
    : `${isPending ? 'will be able to' : 'can'} ${describeAccess(permission)}`;

  return (
    <p>
      {isPending && 'Once they create an account, '}
      <strong>{getGivenName(user) || getUserEmail(user)}</strong> {ability} this board because it's inside{' '}
      <strong>{getTitle(sharedBoard) || 'another board'}</strong>
    </p>
  );
}
