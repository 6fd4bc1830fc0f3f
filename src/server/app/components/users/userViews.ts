import { omit, pick } from 'es-toolkit';
import { getIsExperimentMatchedToUser } from '#common/experiments/experimentUtil.ts';
import { USER_ONLINE_STATUSES } from '#common/users/userConstants.ts';
import type { UserProfile, UserRecord } from '#common/users/userModel.ts';
import type { UserCall } from '../../http/route.ts';
import type { ExperimentStore } from '../experiments/experimentStore.ts';
import { createReader } from '../permissions/rights.ts';
import type { StoredUser } from './userStore.ts';

/** A window lets a flag win, so it is not told those of archived experiments. */
export function toOwnView(user: StoredUser, experiments: ExperimentStore): UserRecord {
  const records = experiments.getAll();
  const archivedIds = records.filter(({ archived }) => archived).map(({ _id }) => _id);
  return {
    ...omit(user, ['isLocked', 'acquisition', 'refusedEmail']),
    flags: omit(user.flags ?? {}, archivedIds),
    experiments: records.filter((record) => getIsExperimentMatchedToUser(record, user)[0]).map(({ _id }) => _id),
    googleScopes: [],
  };
}

/** Published boards name people, so this much is public. */
export const toGuestView = (user: StoredUser): UserProfile => pick(user, ['_id', 'name', 'image']);

/** Anybody can sign up with anybody's address, so others see it only once it is verified, or where they have invited it. */
export const getShownEmail = ({ _id, email, isEmailVerified, isInvited }: StoredUser, askerId: string) =>
  _id === askerId || isEmailVerified || isInvited ? email : undefined;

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
    const isKnown = shareCount > 0 || user._id === asker._id;
    const showsBoard = isKnown || !user.settings?.enableAnonymousViewing;
    return {
      ...pick(user, ['_id', 'name', 'image', 'isRegistered', 'isInvited', 'timezoneOffset']),
      ...(isKnown && { email: getShownEmail(user, asker._id) }),
      shareCount,
      onlineStatus: isOnline ? USER_ONLINE_STATUSES.CONNECTED : USER_ONLINE_STATUSES.DISCONNECTED,
      currentBoardId: showsBoard && currentBoardId && reader.canRead(currentBoardId) ? currentBoardId : null,
      timestamp: timestamp ?? user.lastAccessDate,
    };
  };
}
