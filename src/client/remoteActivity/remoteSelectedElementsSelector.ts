import { isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getEditTakerId } from '../element/editing/currentlyEditingSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import type { RootState } from '../store/storeTypes.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { getIdleOnlineUserIds } from '../utils/collaboration/remoteUsersSelector.ts';

const getRemoteSelectedElementDetails = (state: RootState) => state.get('remoteActivity').get('selectedElements');

export const getRemoteCommentThreadDetails = (state: RootState) => state.get('remoteActivity').get('commentThreads');

/**
 * The other person who has the element selected. What this user holds in another window counts only when it has been
 * taken from an editor of this one.
 */
export function getRemoteHolderId(state: RootState, elementId: string) {
  const userId = getRemoteSelectedElementDetails(state).get(elementId)?.get('userId');
  if (!userId || (userId === getCurrentUserId(state) && !getEditTakerId(state, elementId))) return undefined;
  return userId;
}

/** Whether somebody else is at work on the element. */
export function isUsedByOthers(state: RootState, elementId: string) {
  const holderId = getRemoteHolderId(state, elementId);
  return !!holderId && !getIdleOnlineUserIds(state).includes(holderId);
}

export const getIdsUsedByOthers = (state: RootState) =>
  [...getRemoteSelectedElementDetails(state).keys()].filter((id) => isUsedByOthers(state, id));

/** Whether the element is left to somebody else. A thread never is: several people can write in it at once. */
export const isInOthersHands = (state: RootState, elementId: string) =>
  isUsedByOthers(state, elementId) && !isCommentThread(getElements(state).get(elementId));

/** Pairs of a user's id and the id of an element on which that user's name is shown. */
export const getRemoteUserIdsAlreadyShowingActivity = createShallowSelector(
  getRemoteSelectedElementDetails,
  getRemoteCommentThreadDetails,
  (selectedElements, threads) => [
    ...Array.from(selectedElements, ([id, entry]) => [entry.get('userId'), id] as const),
    ...[...threads].flatMap(([id, pings]) => Array.from(pings.keys(), (userId) => [userId, id] as const)),
  ],
);
