import { ONBOARDING_EDUCATION_CODES as CODES, ONBOARDING_EDUCATION_ALL } from '#common/users/userEducationConstants.ts';
import { modalClosed } from '../../components/modal/modalActions.ts';
import { navigateToUrl } from '../../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { updateCurrentUser } from '../../user/currentUserActions.ts';
import { currentUserHasSegment } from '../../user/currentUserSelector.ts';
import { markEducationCodeAsSeen, onboardingFinish } from './onboardingActions.ts';
import { clearOnboardingProgressStep } from './onboardingProgressService.ts';

export const clearPersistedUserOnboarding = () => updateCurrentUser({ changes: { onboarding: null }, personal: true });

/** For somebody who has answered already, the picker counts as closed at once. */
export const onboardingNavigateToSegmentPicker = (): AppThunk => (dispatch, getState) => {
  dispatch(currentUserHasSegment(getState()) ? modalClosed() : navigateToUrl(ROUTE_PATHS.SEGMENT_PICKER));
};

/** To whoever begins today, tables are nothing new. */
export const markTourAsSeen = () => markEducationCodeAsSeen(CODES.DESKTOP_ONBOARDING | CODES.ANNOUNCE_TABLE);

/** Whoever turns down the tour is spared the explanations too. */
export const skipTour = (): AppThunk => (dispatch) => {
  clearOnboardingProgressStep();
  dispatch(onboardingFinish());
  dispatch(markEducationCodeAsSeen(ONBOARDING_EDUCATION_ALL));
};
