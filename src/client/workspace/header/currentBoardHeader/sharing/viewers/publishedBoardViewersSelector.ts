import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import type { UserProfile } from '#common/users/userModel.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';

/** A guest has no `viewer`, and a device's id. */
export type PublishLinkViewerEntry = { id: string; viewer?: UserProfile; lastView: number };

const sortByLastView = (a: PublishLinkViewerEntry, b: PublishLinkViewerEntry) => b.lastView - a.lastView;

/** Everybody but the current user, the latest visitor first. */
export const sortedCurrentBoardPublishLinkViewersSelector = createShallowSelector(
  (state: RootState) =>
    state
      .get('local')
      .get('publishedBoardViewers')
      .get(getCurrentBoardId(state) ?? ''),
  getCurrentUserId,
  (viewers, currentUserId): PublishLinkViewerEntry[] =>
    [
      ...(viewers?.views ?? []).map(({ viewer, lastView }) => ({ id: viewer._id, viewer, lastView })),
      ...(viewers?.guestViews ?? []).map(({ deviceId, lastView }) => ({ id: deviceId, lastView })),
    ]
      .filter(({ id }) => id !== currentUserId)
      .sort(sortByLastView),
);
