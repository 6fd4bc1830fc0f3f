import type { ElementLike } from '#common/elements/elementModel.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getBoardNotificationPreference } from '#common/notifications/boardNotificationPreferenceUtils.ts';
import { getDecidingEntries } from '#common/permissions/boardSharing.ts';
import { isPublicAclId } from '#common/permissions/permissionUtil.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

export const getAllBoardNotificationPreferences = (state: RootState) =>
  state.get('notifications').get('boardNotificationPreferences');

/** To whoever holds a board only by its link, the service names no people who hold it. */
const isHeldByLinkOnly = (branch: readonly ElementLike[]) => {
  const entries = getDecidingEntries(branch);
  return entries.length > 0 && entries.every(({ aclId }) => isPublicAclId(aclId));
};

/** Without a choice, a board is followed by those with whom it is shared. */
export function getIsSubscribedToBoard(state: RootState, boardId: string) {
  const preferences = getAllBoardNotificationPreferences(state);
  const branch = getBranchElements(getElements(state), boardId);
  const choice = getBoardNotificationPreference(branch, (id) => preferences.get(id)?.get('subscribed'));
  return choice ?? !isHeldByLinkOnly(branch);
}

export const getCurrentBoardNotificationPreference = (state: RootState) =>
  getIsSubscribedToBoard(state, getCurrentBoardId(state) ?? '');
