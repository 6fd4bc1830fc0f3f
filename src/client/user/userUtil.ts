import { USER_ONLINE_STATUSES } from '#common/users/userConstants.ts';
import {
  getFamilyName,
  getFullName,
  getGivenName,
  getUserEmail,
  getUserOnlineStatus,
  type MaybeUser,
} from '#common/users/utils/userPropertyUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { splitLetters } from '#common/utils/stringUtil.ts';

export const getDisplayName = (user: MaybeUser) => getFullName(user) || getUserEmail(user) || 'Someone';

export const getFirstName = (user: MaybeUser, fallback = ':)') => getGivenName(user) || fallback;

export function getInitials(user: MaybeUser): string {
  const [first] = splitLetters(getGivenName(user) ?? '');
  const [second] = splitLetters(getFamilyName(user) ?? '');
  return first && second ? first + second : '•••';
}

export const isOnline = (user: MaybeUser) => getUserOnlineStatus(user) === USER_ONLINE_STATUSES.CONNECTED;

export const isGuest = (user: MaybeUser) => !user || Boolean(prop('isGuest', user));
