import { hasSeen } from '#common/users/userEducationUtil.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { getLocationQuery } from '../../routing/routingSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserEducation } from '../../user/currentUserSelector.ts';

const getOnboarding = (state: RootState) => state.get('app').get('onboarding');

export const getCurrentOnboardingStep = (state: RootState) => getOnboarding(state).currentStep;
export const getCurrentOnboardingStepId = (state: RootState) => getCurrentOnboardingStep(state)?.id;
export const getOnboardingListeners = (state: RootState) => getOnboarding(state).listeners;

export const getOnboardingDisableToolbar = (state: RootState) =>
  getCurrentOnboardingStep(state)?.disable?.contextMenu ?? false;

/** A tool that a tour has taken away must not answer to its key either. */
export const isBlockedByTour = (state: RootState, toolSelector: string) =>
  getCurrentOnboardingStep(state)?.disable?.selectors?.includes(toolSelector) ?? false;

/** The only tool that a tour has left to the user, and points to. */
export const getToolIdOfTour = (state: RootState) => getCurrentOnboardingStep(state)?.disable?.sparedToolId;

export const onboardingRouteFlowIdSelector = (state: RootState) =>
  getLocationQuery(state)[ROUTE_QUERY_KEYS.ONBOARDING_FLOW];

export const hasCurrentUserSeen = (state: RootState, code: number) => hasSeen(getCurrentUserEducation(state), code);
