import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getOnlineUsers } from '../../utils/collaboration/remoteUsersSelector.ts';
import { getIsPresentationMode } from '../../workspace/presentation/presentationSelector.ts';

/** The other people who have the current board open. This user's own other windows do not count. */
export const remoteUserIdsCurrentlyViewingSelector = createShallowSelector(
  getOnlineUsers,
  getCurrentUserId,
  (state: RootState) => getCurrentBoardId(state),
  (users, currentUserId, boardId) =>
    [...users.keys()].filter(
      (id) => boardId && id !== currentUserId && users.get(id)?.get('currentBoardId') === boardId,
    ),
);

/** Whether there is anybody to show pointer and pen to. Nobody looks over a presenter's shoulder. */
export const getHasLiveCollaborators = (state: RootState) =>
  !getIsPresentationMode(state) && remoteUserIdsCurrentlyViewingSelector(state).length > 0;
