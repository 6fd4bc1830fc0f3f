import { sortBy, uniq } from 'es-toolkit';
import { isCurrentBoardRoot } from '#client/element/board/boardSelector.ts';
import { remoteUserIdsCurrentlyViewingSelector } from '#client/remoteActivity/liveCollaboration/liveCollaborationSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';
import { getUsers } from '#client/user/usersSelector.ts';
import { getIdleOnlineUserIds } from '#client/utils/collaboration/remoteUsersSelector.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { isPublishPreviewModeEnabledSelector } from '#client/workspace/preview/previewSelector.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { canRead, isFullAccess } from '#common/permissions/permissionUtil.ts';
import { getUserEmail, isInvitedUser, userHasImage } from '#common/users/utils/userPropertyUtils.ts';
import { createDeepSelector, createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentGoverningBoards } from '../sharing/boardSharingSelector.ts';

const isVisitorsView = (state: RootState) => getCurrentUserIsGuest(state) || isPublishPreviewModeEnabledSelector(state);

export const canShareCurrentBoard = (state: RootState) =>
  !isVisitorsView(state) && !isCurrentBoardRoot(state) && isFullAccess(getCurrentBoardPermissions(state));

/** Everybody to whom the current board, or a board above it, is open by name. */
export const currentBoardEditorUserIdsSelector = createShallowSelector(
  getCurrentGoverningBoards,
  isVisitorsView,
  (boards, isHidden) =>
    isHidden ? [] : getPersonEntries(boards).flatMap(({ aclId, value }) => (canRead(value) ? aclId : [])),
);

/** The editors, and whoever else has the board open: those who are here first, this user last, and never alone. */
export const currentBoardEditorsAvatarInfoSelector = createDeepSelector(
  currentBoardEditorUserIdsSelector,
  remoteUserIdsCurrentlyViewingSelector,
  getIdleOnlineUserIds,
  getUsers,
  getCurrentUserId,
  (editorIds, viewerIds, idleIds, users, currentUserId) => {
    const ids = uniq([...editorIds, ...viewerIds]);
    if (ids.every((id) => id === currentUserId)) return [];

    const avatars = ids.map((_id) => ({
      _id,
      name: users.get(_id)?.get('name'),
      image: users.get(_id)?.get('image'),
      email: getUserEmail(users.get(_id)),
      isActiveOnCurrentBoard: viewerIds.includes(_id) && !idleIds.includes(_id),
    }));
    return sortBy(avatars, [
      ({ _id }) => _id === currentUserId,
      ({ _id }) => Boolean(isInvitedUser(users.get(_id))),
      ({ _id }) => !viewerIds.includes(_id),
      (avatar) => !userHasImage(avatar),
      ({ email }) => !email,
      ({ email }) => email ?? '',
    ]);
  },
);
