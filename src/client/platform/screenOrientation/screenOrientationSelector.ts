import { ONBOARDING_EDUCATION_CODES } from '#common/users/userEducationConstants.ts';
import { hasSeen } from '#common/users/userEducationUtil.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserEducation, getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';

/** The onboarding is laid out for an upright screen. */
export const selectIsMobileLandscapeModeAllowed = (state: RootState) =>
  Boolean(getCurrentUserIsGuest(state)) ||
  hasSeen(getCurrentUserEducation(state), ONBOARDING_EDUCATION_CODES.DESKTOP_ONBOARDING);
