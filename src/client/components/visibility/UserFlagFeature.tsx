import type { ReactNode } from 'react';
import type { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { isFeatureEnabledForUser, isStaffUser } from '#common/users/utils/userPropertyUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUser } from '../../user/currentUserSelector.ts';

type UserFlagFeatureProps = {
  featureName: ExperimentId;
  /** Shows the children to all staff, whatever their own switch says. */
  staffEnabled?: boolean;
  children?: ReactNode;
};

export function UserFlagFeature({ featureName, staffEnabled = false, children }: UserFlagFeatureProps) {
  const isEnabled = useAppSelector((state) => {
    const user = getCurrentUser(state);
    return isFeatureEnabledForUser(featureName, user) || (staffEnabled && isStaffUser(user));
  });
  return isEnabled ? children : null;
}
