import { getUserId, type MaybeUser } from '../users/utils/userPropertyUtils.ts';
import { getUserGroup } from './getUserGroup.ts';

export function isInUserGroup(min: number, max: number, user: MaybeUser) {
  const group = getUserGroup(getUserId(user));
  return min <= group && group <= max;
}
