import { isInUserGroup } from '../userGroups/isInUserGroup.ts';
import { isStaffUser, type MaybeUser } from '../users/utils/userPropertyUtils.ts';
import { propIn } from '../utils/immutableHelper.ts';
import type { ExperimentRecord } from './experimentsConstants.ts';

export const ExperimentMatchStatus = {
  ENABLED_GLOBAL: 0,
  ENABLED_STAFF: 1,
  ENABLED_USER_GROUP: 2,
  ENABLED_USER_FLAG: 3,
  DISABLED: 4,
  DISABLED_ARCHIVED: 5,
  DISABLED_USER_FLAG: 6,
} as const;
export type ExperimentMatchStatus = (typeof ExperimentMatchStatus)[keyof typeof ExperimentMatchStatus];

export function getIsExperimentMatchedToUser(
  experiment: ExperimentRecord,
  user: MaybeUser,
): [isOn: boolean, status: ExperimentMatchStatus] {
  const {
    _id,
    archived,
    globalEnabled,
    staffEnabled,
    userGroupEnabled,
    userGroupMin: min,
    userGroupMax: max,
  } = experiment;
  const flag = propIn(['flags', _id], user);

  if (archived) return [false, ExperimentMatchStatus.DISABLED_ARCHIVED];
  if (flag === true) return [true, ExperimentMatchStatus.ENABLED_USER_FLAG];
  if (flag === false) return [false, ExperimentMatchStatus.DISABLED_USER_FLAG];
  if (globalEnabled) return [true, ExperimentMatchStatus.ENABLED_GLOBAL];
  if (staffEnabled && isStaffUser(user)) return [true, ExperimentMatchStatus.ENABLED_STAFF];
  if (userGroupEnabled && min !== undefined && max !== undefined && isInUserGroup(min, max, user))
    return [true, ExperimentMatchStatus.ENABLED_USER_GROUP];
  return [false, ExperimentMatchStatus.DISABLED];
}
