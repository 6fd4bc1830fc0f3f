import { sortBy, uniq } from 'es-toolkit';
import { getAcl } from '#common/elements/utils/elementPropertyUtils.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { canRead, isPublicAclId } from '#common/permissions/permissionUtil.ts';
import { getUserEmail, userHasImage } from '#common/users/utils/userPropertyUtils.ts';
import { createDeepSelector, createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../../../../currentBoard/currentBoardIdSelector.ts';
import { getElements } from '../../../../element/selectors/elementSelector.ts';
import { getLiveCollaboratorIds } from '../../../../remoteActivity/liveCollaboration/liveCollaborationSelector.ts';
import type { RootState } from '../../../../store/storeTypes.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '../../../../user/currentUserSelector.ts';
import { getUsers } from '../../../../user/usersSelector.ts';
import { getIdleOnlineUserIds } from '../../../../utils/collaboration/remoteUsersSelector.ts';

/** Everybody to whom the current board, or a board above it, is open by name. */
export const currentBoardEditorUserIdsSelector = createShallowSelector(
  getElements,
  (state: RootState) => (getCurrentUserIsGuest(state) ? null : getCurrentBoardId(state)),
  (elements, boardId) => {
    const boards = getGoverningBoards((id) => elements.get(id), boardId);
    const nearestEntries = new Map(boards.toReversed().flatMap((board) => Object.entries(getAcl(board) ?? {})));
    return [...nearestEntries].flatMap(([id, value]) => (canRead(value) && !isPublicAclId(id) ? id : []));
  },
);

/** The editors, and whoever else has the board open: those who are here first. This user's own avatar is in the row above. */
export const currentBoardEditorsAvatarInfoSelector = createDeepSelector(
  currentBoardEditorUserIdsSelector,
  getLiveCollaboratorIds,
  getIdleOnlineUserIds,
  getUsers,
  getCurrentUserId,
  (editorIds, viewerIds, idleIds, users, currentUserId) => {
    const ids = uniq([...editorIds, ...viewerIds]).filter((id) => id !== currentUserId);
    const avatars = ids.map((_id) => ({
      _id,
      name: users.get(_id)?.get('name'),
      image: users.get(_id)?.get('image'),
      email: getUserEmail(users.get(_id)),
      isActiveOnCurrentBoard: viewerIds.includes(_id) && !idleIds.includes(_id),
    }));
    return sortBy(avatars, [
      ({ _id }) => !viewerIds.includes(_id),
      (avatar) => !userHasImage(avatar),
      ({ email }) => email ?? '',
    ]);
  },
);
