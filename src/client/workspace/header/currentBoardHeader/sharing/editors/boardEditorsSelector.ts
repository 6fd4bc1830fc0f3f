import { sortBy } from 'es-toolkit';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { remoteUserIdsCurrentlyViewingSelector } from '#client/remoteActivity/liveCollaboration/liveCollaborationSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { getUsers } from '#client/user/usersSelector.ts';
import { getDisplayName } from '#client/user/userUtil.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { resolvePermission } from '#common/permissions/permissionResolver.ts';
import { isBlocked, isOwner } from '#common/permissions/permissionUtil.ts';
import { isInvitedUser, type MaybeUser } from '#common/users/utils/userPropertyUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentGoverningBoards } from '../boardSharingSelector.ts';

export type BoardEditorEntry = {
  userId: string;
  user: MaybeUser;
  permission: number;
  isCurrentUser: boolean;
  currentlyViewing: boolean;
  /** The board whose access list names the person: the current one, or one above it. */
  sharedBoard: ElementLike;
  /** Named on the current board itself, so that their access can be changed here. */
  isSpecificallyShared: boolean;
};

/** The owner first, then by name; those who are only invited, and the blocked, come last. */
export const currentBoardEditorsSelector = createShallowSelector(
  getCurrentGoverningBoards,
  getElements,
  getCurrentBoardId,
  getUsers,
  getCurrentUserId,
  remoteUserIdsCurrentlyViewingSelector,
  (boards, elements, boardId, users, currentUserId, viewerIds) => {
    const editors = getPersonEntries(boards).map(
      ({ aclId: userId, board }): BoardEditorEntry => ({
        userId,
        user: users.get(userId),
        permission: resolvePermission((id) => elements.get(id), boardId, { userId }),
        isCurrentUser: userId === currentUserId,
        currentlyViewing: viewerIds.includes(userId),
        sharedBoard: board,
        isSpecificallyShared: board === boards[0],
      }),
    );
    return sortBy(editors, [
      ({ permission }) => !isOwner(permission),
      ({ permission }) => isBlocked(permission),
      ({ user }) => Boolean(isInvitedUser(user)),
      ({ user }) => getDisplayName(user).toLowerCase(),
    ]);
  },
);

/** Nothing until the times are fetched. */
export const currentBoardEditorTimesSelector = (state: RootState) =>
  state
    .get('local')
    .get('boardEditors')
    .get(getCurrentBoardId(state) ?? '');
