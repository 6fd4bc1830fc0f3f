import type { IconName } from '#client/components/icons/iconSets.ts';
import type { BoardEditorTimes } from '#common/api/sharingApi.ts';
import { isBlocked, isFullAccess, isOwner } from '#common/permissions/permissionUtil.ts';
import { getGivenName, isInvitedUser, isRegisteredUser } from '#common/users/utils/userPropertyUtils.ts';
import {
  type EditorOfBoard,
  removeSharedUser,
  setUserPermissionsFull,
  transferBoardOwnership,
} from '../sharingService.ts';
import type { BoardEditorEntry } from './boardEditorsSelector.ts';

export type AccessRequest = (editor: EditorOfBoard) => Promise<unknown>;

/** With a `question`, the user is asked first. */
export type AccessChoice = {
  label: string;
  icon: IconName;
  request: AccessRequest;
  question?: string;
  isFatal?: boolean;
};

type Editor = Pick<BoardEditorEntry, 'user' | 'permission' | 'isCurrentUser'>;

/** Whether all that is known of an editor is that an invite was sent. Nothing is known before the times have come. */
export function hasOnlyInvite({ user, permission, isSpecificallyShared }: BoardEditorEntry, times?: BoardEditorTimes) {
  if (!times || isBlocked(permission)) return false;
  const { lastEdit, lastView, hasViewedParent } = times;
  return isInvitedUser(user) || (isSpecificallyShared && !lastEdit && !lastView && !hasViewedParent);
}

export const getPopupSelectorId = (userId: string) => `user-permission-${userId}`;

function getUserEntryName({ user, isCurrentUser }: Editor) {
  if (isCurrentUser) return 'yourself';
  return (isRegisteredUser(user) && getGivenName(user)) || 'this user';
}

/** What somebody who holds `userPermissions` can decide about an editor who is not the owner. A sheet is brief. */
export function getAccessChoices(editor: Editor, userPermissions: number, isBrief = false): AccessChoice[] {
  const { user, permission } = editor;
  const name = getUserEntryName(editor);
  const owner = isBrief ? 'the owner' : 'the owner of this board';
  if (isBlocked(permission)) return [{ label: `Unblock ${name}`, icon: 'unlock', request: setUserPermissionsFull }];

  const handOver: AccessChoice = {
    label: `Make ${name} ${owner}`,
    icon: 'context-menu-transfer',
    question: `Are you sure you want to make ${name} ${owner}?`,
    request: transferBoardOwnership,
  };
  const remove: AccessChoice = {
    label: isBrief ? `Remove ${name}` : `Remove ${name} from this board`,
    icon: 'context-menu-remove',
    question: `Are you sure you want to remove ${name}?`,
    request: removeSharedUser,
    isFatal: true,
  };
  if (!isFullAccess(permission))
    return [{ label: `Give ${name} full edit access`, icon: 'edit', request: setUserPermissionsFull }, remove];
  return isOwner(userPermissions) && isRegisteredUser(user) ? [handOver, remove] : [remove];
}
