import { getIsCurrentBoardRestored } from '#client/currentBoard/currentBoardIdSelector.ts';
import { navigateToRootWorkspace } from '#client/routing/navigationActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { onboardingFinish } from '../onboardingActions.ts';
import { clearOnboardingProgressStep } from '../onboardingProgressService.ts';
import type { OnboardingStepDefinition } from '../onboardingTypes.ts';

export const RETURN_HOME = 'return-home';

/** Whoever has asked for the board, or begun to do something on it, stays there. */
const returnHome = (): AppThunk => (dispatch, getState) => {
  dispatch(onboardingFinish());
  const isUntouched = getIsCurrentBoardRestored(getState()) && !navigator.userActivation?.hasBeenActive;
  if (isUntouched) dispatch(navigateToRootWorkspace(true));
};

/** Whoever has only seen somebody else's board so far begins the second visit at home. */
export const SECOND_SESSION_STEPS_CONFIG: OnboardingStepDefinition[] = [
  { id: RETURN_HOME, dispatch: returnHome, callback: clearOnboardingProgressStep },
];
