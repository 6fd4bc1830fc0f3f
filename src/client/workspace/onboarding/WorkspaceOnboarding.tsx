import { useEffect } from 'react';
import { ONBOARDING_EDUCATION_CODES } from '#common/users/userEducationConstants.ts';
import { isCurrentUserInitialised } from '../../app/initialisation/initialisationSelector.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { isCurrentBoardFetched } from '../../element/board/boardSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { getLocationPathname } from '../../routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { useBooleanRatchet } from '../../utils/react/useBooleanRatchet.ts';
import { getOnboardingProgressStep } from './onboardingProgressService.ts';
import { getCurrentOnboardingStep, hasCurrentUserSeen, onboardingRouteFlowIdSelector } from './onboardingSelector.ts';
import { withOnboardingEngine } from './withOnboardingEngine.ts';

const WorkspaceOnboardingManager = lazyView(
  () => import('./WorkspaceOnboardingManager.tsx'),
  'WorkspaceOnboardingManager',
);

/** The user's record is the service's and not a snapshot's, and no route modal covers the board. */
const canStart = (state: RootState) =>
  isCurrentUserAvailable(state) &&
  isCurrentUserInitialised(state) &&
  isCurrentBoardFetched(state) &&
  getLocationPathname(state).startsWith(`/${getCurrentBoardId(state)}`);

const startIfDue = (): AppThunk => (dispatch, getState) => {
  const isDue =
    onboardingRouteFlowIdSelector(getState()) ||
    getOnboardingProgressStep() ||
    !hasCurrentUserSeen(getState(), ONBOARDING_EDUCATION_CODES.DESKTOP_ONBOARDING);
  if (isDue) withOnboardingEngine(({ startOnboarding }) => dispatch(startOnboarding()));
};

/** Loads nothing for somebody who is done with the onboarding. */
export function WorkspaceOnboarding() {
  const dispatch = useAppDispatch();
  const isReady = useBooleanRatchet(useAppSelector(canStart));
  const step = useAppSelector(getCurrentOnboardingStep);

  useEffect(() => {
    if (isReady) dispatch(startIfDue());
  }, [dispatch, isReady]);

  return step && <WorkspaceOnboardingManager step={step} />;
}
