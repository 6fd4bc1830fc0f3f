import { omit, pick } from 'es-toolkit';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { USER_ONLINE_STATUSES } from '#common/users/userConstants.ts';
import type { UserProfile, UserRecord } from '#common/users/userModel.ts';
import type { UserCall } from '../../http/route.ts';
import { createReader } from '../permissions/rights.ts';
import type { StoredUser } from './userStore.ts';

/** On for everybody whose own flag does not switch them off. */
const SUPPORTED_EXPERIMENTS: readonly ExperimentId[] = [
  ExperimentId.clientLocalCache,
  ExperimentId.clientPersistence,
  ExperimentId.disableAutoShiftLimit,
  ExperimentId.tiptapConversion,
];

function getExperiments({ flags = {} }: StoredUser) {
  return Object.values(ExperimentId).filter((id) => flags[id] ?? SUPPORTED_EXPERIMENTS.includes(id));
}

export const toOwnView = (user: StoredUser): UserRecord => ({
  ...omit(user, ['isLocked', 'acquisition']),
  experiments: getExperiments(user),
  googleScopes: [],
});

/** Published boards name people, so this much is public. */
export const toGuestView = (user: StoredUser): UserProfile => pick(user, ['_id', 'name', 'image']);

/** Makes the function that shows other people to the calling user. */
export function makeToForeignView({
  user: asker,
  users,
  elements,
  holder,
  publisher,
}: Pick<UserCall, 'user' | 'users' | 'elements' | 'holder' | 'publisher'>) {
  const shareCounts = users.getShareCounts(asker._id);
  const reader = createReader(elements, holder);

  return (user: StoredUser): UserProfile => {
    const { isOnline, currentBoardId, timestamp } = publisher.getPresence(user._id);
    const shareCount = shareCounts.get(user._id) ?? 0;
    return {
      ...pick(user, ['_id', 'name', 'image', 'isRegistered', 'isInvited', 'timezoneOffset']),
      ...((shareCount > 0 || user._id === asker._id) && { email: user.email }),
      shareCount,
      onlineStatus: isOnline ? USER_ONLINE_STATUSES.CONNECTED : USER_ONLINE_STATUSES.DISCONNECTED,
      currentBoardId: currentBoardId && reader.canRead(currentBoardId) ? currentBoardId : null,
      timestamp: timestamp ?? user.lastAccessDate,
    };
  };
}
